import { paper } from '../geometry/paper_scope.ts';
import { restoreBitmaps } from './bitmaps.ts';
import { History } from './history.ts';

export const DEFAULT_BACKGROUND_COLOR = '#ffffff';

/** Per frame, in bytes. */
const HISTORY_BUDGET = 16_000_000;

/** Each item is a JSON text of its own, which the snapshots share for as long as the item does not change. */
type Snapshot = {
  items: string[];
  backgroundColor: string;
  addedBytes: number;
  /** Begins a step again that was undone before it was finished. */
  resume?: () => void;
};

const serialize = (item: paper.Item) => item.exportJSON({ precision: 6 }) as string;

/** The drawing of one frame, with its undo history. */
export class WorkLayer {
  readonly root = new paper.Layer({ data: { isWorkLayer: true } });
  /** Of a scene. */
  backgroundColor = DEFAULT_BACKGROUND_COLOR;
  /** Of a scene whose image covers the stage and reaches beyond two of its sides. */
  coverSize?: paper.Size;
  /** It has to be written again. */
  hasEdited = false;
  /** Set once the frame's image has been asked for; resolves when it is there, or cannot be read. */
  afterInitialization?: Promise<void>;
  /** Set while changed pixels are being encoded. */
  afterReplacement?: Promise<void>;
  private history = new History<Snapshot>({ items: [], backgroundColor: this.backgroundColor, addedBytes: 0 });
  /** It has changed since the last snapshot. */
  private isDirty = false;

  get items(): paper.Item[] {
    return [...this.root.children];
  }

  isEmptyLayer() {
    return !this.root.hasChildren();
  }

  async whenReady() {
    await this.afterInitialization;
    await this.afterReplacement;
  }

  /** Puts the frame's own image in, where undo ends. What was drawn while it loaded stays on top. */
  fill(items: paper.Item[], backgroundColor = DEFAULT_BACKGROUND_COLOR) {
    this.root.insertChildren(0, items);
    this.backgroundColor = backgroundColor;
    this.history = new History({ items: items.map(serialize), backgroundColor, addedBytes: 0 });
    if (this.root.children.length > items.length) this.update();
  }

  copyFrom(layer: WorkLayer) {
    this.coverSize = layer.coverSize;
    this.fill(
      layer.items.map((item) => item.clone()),
      layer.backgroundColor,
    );
  }

  /** Notes a change that the next undo step will include. */
  touch() {
    this.hasEdited = true;
    this.isDirty = true;
  }

  /** Adds an item as one undo step, without looking through the others. */
  append(item: paper.Item) {
    this.root.addChild(item);
    if (this.isDirty) this.update();
    else this.record([...this.history.present.items, serialize(item)]);
  }

  /** Records an undo step, if anything has changed. */
  update() {
    // Until then a snapshot would hold all of the pixels.
    if (this.afterReplacement) return;
    this.isDirty = false;
    this.record(this.items.map(serialize));
  }

  private record(serialized: string[]) {
    const { present } = this.history;
    const known = new Map(present.items.map((json) => [json, json]));
    let addedBytes = this.root.children.length * 8;
    const items = serialized.map((json) => {
      if (!known.has(json)) addedBytes += json.length;
      return known.get(json) ?? json;
    });
    const isSame = items.length === present.items.length && items.every((json, at) => json === present.items[at]);
    if (isSame && this.backgroundColor === present.backgroundColor) return;
    this.hasEdited = true;
    this.history.update({ items, backgroundColor: this.backgroundColor, addedBytes });
    this.history.trim((snapshot) => snapshot.addedBytes, HISTORY_BUDGET);
  }

  /** A new one after every undo step. */
  get snapshot(): object {
    return this.history.present;
  }

  canUndo() {
    return this.isDirty || this.history.canUndo();
  }

  canRedo() {
    return !this.isDirty && this.history.canRedo();
  }

  undo() {
    this.replacePresent(() => this.history.undo());
  }

  /** Makes work that is still going on, and has changed nothing yet, a step that is undone. */
  undoUnfinished(resume: () => void) {
    if (this.isDirty) this.update();
    this.history.update({ ...this.history.present, addedBytes: 0, resume });
    this.history.undo();
  }

  redo() {
    const { next } = this.history;
    if (!next?.resume) return this.replacePresent(() => this.history.redo());
    this.history.forgetFuture();
    next.resume();
  }

  /** Only the items that differ are rebuilt. */
  private replacePresent(step: () => void) {
    if (this.isDirty) this.update();
    const shown = this.history.present.items;
    const reusable = new Map(this.root.removeChildren().map((item, at) => [shown[at], item]));
    step();
    const { items, backgroundColor } = this.history.present;
    for (const json of items) {
      const item = reusable.get(json);
      reusable.delete(json);
      if (item) this.root.addChild(item);
      else restoreBitmaps(this.root.importJSON(json));
    }
    this.backgroundColor = backgroundColor;
  }
}
