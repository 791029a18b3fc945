/**
 * What the engine reports. Changes of blocks are never fired by hand: `change.ts` makes their events from the
 * difference that a transaction leaves. Fire only what changes no block: `UIEvent`, drags, menu choices.
 */
import { BlockEventType, type DragArea, type UIEventType } from '../interfaces.ts';

export class BaseEvent {
  /** What listeners of one `BlockEventType` are called by; a `UIEvent`'s `type` says more. */
  readonly kind: BlockEventType;
  readonly type: string;
  readonly workspace_id: string;
  readonly block_id: string | undefined;

  constructor(kind: BlockEventType, workspace_id: string, block_id?: string, type: string = kind) {
    this.kind = kind;
    this.type = type;
    this.workspace_id = workspace_id;
    this.block_id = block_id;
  }

  get_block_id() {
    return this.block_id;
  }
}

type UIEventRecord = {
  type: UIEventType;
  workspace_id: string;
  old_value?: unknown;
  new_value?: unknown;
  block_id?: string;
};

export class UIEvent extends BaseEvent {
  readonly old_value: unknown;
  readonly new_value: unknown;

  constructor({ type, workspace_id, old_value, new_value, block_id }: UIEventRecord) {
    super(BlockEventType.UI, workspace_id, block_id, type);
    this.old_value = old_value;
    this.new_value = new_value;
  }

  get_old_value() {
    return this.old_value;
  }

  get_new_value() {
    return this.new_value;
  }
}

/** A whole tree of blocks came (or, as `DeleteEvent`, went); `block_id` is its top. */
class TreeEvent extends BaseEvent {
  readonly block_type: string;
  /** Every block of the tree, its top first. */
  readonly ids: string[];

  constructor(kind: BlockEventType, workspace_id: string, block_type: string, ids: string[]) {
    super(kind, workspace_id, ids[0]);
    this.block_type = block_type;
    this.ids = ids;
  }
}

export class CreateEvent extends TreeEvent {
  constructor(workspace_id: string, block_type: string, ids: string[]) {
    super(BlockEventType.CREATE, workspace_id, block_type, ids);
  }
}

export class DeleteEvent extends TreeEvent {
  constructor(workspace_id: string, block_type: string, ids: string[]) {
    super(BlockEventType.DELETE, workspace_id, block_type, ids);
  }
}

export type ChangedElement = 'field' | 'collapsed' | 'disabled' | 'mutation' | 'comment' | 'comment_expand' | 'visible';

/** `block` is the changed block, or the workspace comment. */
type ChangeRecord = {
  block: { id: string; workspace: { id: string } };
  name?: string;
  old_value?: unknown;
  new_value?: unknown;
};

export class ChangeEvent extends BaseEvent {
  readonly element: ChangedElement;
  /** The field's name, for element "field". */
  readonly name: string | undefined;
  readonly old_value: unknown;
  readonly new_value: unknown;

  constructor(element: ChangedElement, { block, name, old_value, new_value }: ChangeRecord) {
    super(BlockEventType.CHANGE, block.workspace.id, block.id);
    this.element = element;
    this.name = name;
    this.old_value = old_value;
    this.new_value = new_value;
  }
}

/** Where a block is: inside a parent (below it when there is no input name), or free at a place. */
export type BlockPlace = { parent_id?: string; input_name?: string; coordinate?: [number, number] };

export class MoveEvent extends BaseEvent {
  private readonly old_loc: BlockPlace;
  private readonly new_loc: BlockPlace;

  constructor(workspace_id: string, block_id: string, old_loc: BlockPlace, new_loc: BlockPlace) {
    super(BlockEventType.MOVE, workspace_id, block_id);
    this.old_loc = old_loc;
    this.new_loc = new_loc;
  }

  get_old_loc() {
    return this.old_loc;
  }

  get_new_loc() {
    return this.new_loc;
  }
}

export class StartDragEvent extends BaseEvent {
  readonly _is_from_flyout: boolean;

  constructor(workspace_id: string, element_id: string, is_from_flyout: boolean) {
    super(BlockEventType.START_DRAG, workspace_id, element_id);
    this._is_from_flyout = is_from_flyout;
  }
}

export class EndDragEvent extends BaseEvent {
  readonly _is_outside: boolean;
  /** The element was not dropped: the drag was broken off, and it goes back. */
  readonly is_cancelled: boolean;
  /** Puts the dragged element back to where it came from. */
  readonly cancel_move: () => void;

  constructor(
    workspace_id: string,
    element_id: string,
    { is_outside, is_cancelled }: { is_outside: boolean; is_cancelled: boolean },
    cancel_move: () => void,
  ) {
    super(BlockEventType.END_DRAG, workspace_id, element_id);
    this._is_outside = is_outside;
    this.is_cancelled = is_cancelled;
    this.cancel_move = cancel_move;
  }
}

export class DragAreaChangeEvent extends BaseEvent {
  readonly area: DragArea;
  readonly is_in: boolean;

  constructor(workspace_id: string, element_id: string, area: DragArea, is_in: boolean) {
    super(BlockEventType.DRAG_AREA_CHANGE, workspace_id, element_id);
    this.area = area;
    this.is_in = is_in;
  }
}

export class ContextMenuOptionEvent extends BaseEvent {
  readonly _source: 'block' | 'workspace';
  readonly _option_name: string;

  constructor(workspace_id: string, source: 'block' | 'workspace', option_name: string, block_id?: string) {
    super(BlockEventType.CONTEXT_MENU_OPTION, workspace_id, block_id);
    this._source = source;
    this._option_name = option_name;
  }
}
