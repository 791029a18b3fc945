import type { JSONOpList } from 'ot-json1';
import type { BlockDataJson, Field } from '#plyk';
import type { CompiledEntity, RuntimeData, RuntimeManagerFacade, VornUtil } from '#vorn';
import type { CollElementType } from './collaboration_terms.ts';
import type { BlockShowState, Point, ToolboxSwitch } from './project_document.ts';
import type { ProjectOrigin } from './project_origin.ts';
import type { ReferenceKind } from './references/entity_reference_fields.ts';
import type { SavedWork, SaveRequest } from './save_request.ts';

/**
 * What lower layers call of higher ones; a caller above imports instead. Each part is supplied once, at start-up.
 * The stage declares its own type here, in `#stage/facade/stage_facade.ts`.
 */
export interface EditorParts {
  // Blocks

  /** The manager of the one block workspace. */
  workspace_panel: {
    add_workspace(workspace: WorkspaceRecord): void;
    remove_workspace_by_id(entity_id: string): void;
    select_workspace_by_id(entity_id: string, options?: { with_loading: boolean }): void;
    reset_workspace_stack(entity_id: string, changed_ids?: string[]): void;
    clear(): void;
    /** Writes what the workspace shows into the record of its entity. */
    save_blocks(): void;
    get_workspaces_by_id(entity_id: string): { get_workspace_offset(): Point | undefined } | undefined;
  };
  /** Turns changes of the block workspace into operations, and co-editors' operations into changes. */
  workspace_ot_adapter: {
    decompose_and_transform_op(op: JSONOpList): void;
    /** Drops buffered operations; their entity is gone. */
    reset(): void;
    op_generator: {
      generate_create_op(data: Partial<BlockDataJson>): JSONOpList | null;
      generate_move_op(kind: 'blocks', block_id: string, is_top: true, location: [number, number]): JSONOpList | null;
    };
  };
  block_references: BlockReferences;
  /** Scripts on their way into a scene or its actors bring along what they need. Gives the scripts to keep. */
  receive_scripts(scripts: BlockDataJson, scene_id: string): BlockDataJson;
  procedures: Procedures;
  toolbox: {
    /** The switches that are on, and those that the scripts of these entities need. */
    get_toolbox_state_from_entity(
      entities: Record<string, { block_data_json?: BlockDataJson }>,
      mode: 'tpxp',
    ): Partial<BlockShowState>;
    is_hardware_toolbox(name: string): boolean;
    is_category_selected(key: string): boolean;
    /** Redraws the open flyout if it shows that category. */
    refresh_category_if_open(key: string): void;
    /** Repeats the search that the toolbox is showing. */
    refresh_search(): void;
  };
  /** Redraws the open flyout. */
  refresh_toolbox_selection(): void;

  // Stage and runtime

  /** Shows the timer on the stage, and gives the project one if it has none. */
  show_stage_timer(): void;
  runtime: Pick<RuntimeData, 'is_running'> & Pick<RuntimeManagerFacade, 'lists_get'>;
  run_control: {
    /** Ends the run of a single stack. */
    end_debug(): void;
    /** Runs the stack of a block by itself; ends that run if it is on. */
    debug_block_stack(block_id: string): void;
    /** Whether scripts run: of a stack that is over, only what it has done still shows. */
    is_at_work(): boolean;
  };
  compile_driver: {
    /** Throws when a script cannot be compiled. */
    compile_all_workspaces(flag: boolean): CompiledEntity[];
    /** Each scene, then its actors from the bottom to the top. */
    order_compile_result_by_scene(result: CompiledEntity[]): CompiledEntity[];
    util: VornUtil;
  };
  block_errors: {
    /** False when the workspace has no such block. */
    highlight_error_block(block_id: string): boolean;
    /** Without an id, the block marked last. */
    unhighlight_error_block(block_id?: string): void;
    show_block_error_notice(block_id: string, vorn_error?: unknown, tavlon_error?: unknown): void;
    hide_block_error_notice(block_ids: string[]): void;
    /** Hides the notice, whichever block it stands at, and unmarks that block. */
    hide_block_error(): void;
  };

  // Editor

  /** Also during a guide, when the user cannot close it. */
  set_style_panel_open(is_open: boolean): void;
  select_entity_by_id(id: string, record_user_state?: boolean, immediate?: boolean): void;
  /** The user is typing the project's name in the header. */
  is_project_name_editing(): boolean;

  // Block images

  show_block_to_image_dialog(block_id: string): void;

  // Painter

  /** Closes the painter on an actor or scene that a co-editor has taken away, unless there is an unfinished drawing. */
  leave_painter_of(entity_id: string): void;

  // Music

  midi_module: {
    /** Plays a note such as "C4". */
    play_note(note: string): void;
  };
  /** Opens the piano that sets a field of a block. */
  show_midi_keyboard(field: Field): void;

  // Publishing

  publish(skip_save: boolean): unknown;

  // Cloud

  /** Gives nothing when the work was not saved, which the user has been told. */
  save_to_cloud(request: SaveRequest): Promise<SavedWork | undefined>;

  // Collaboration

  /**
   * Joins a co-edited work and tells whether it has opened; if not, the user knows why. Its document opens by a load of
   * its own. Until that begins, the signal ends the join.
   */
  join_work(id: string, origin: ProjectOrigin, signal: AbortSignal): Promise<boolean>;
  /** Puts the open project in the place of the document that all co-editors hold. */
  replace_shared_doc(business_type: number): void;
  coll_conflict_dialogs: {
    /** Tells that a co-editor is at work on what the user is about to remove, and goes on if the user wants to. */
    warning(on_ok: () => void): void;
    /** Tells that the co-editor of this name has removed what the user was on. */
    info(name?: string): void;
  };
  co_editing: {
    /** Whether another co-editor is at work on a part of the project. */
    is_element_used_by_others(id: string, kind: CollElementType): boolean;
    /** While the user is at work on the stage, the marks of co-editors show. */
    set_op_stage_state(is_on_stage: boolean): void;
    update_ot_users_tooltip(tooltip: UsersTooltip): void;
    hide_ot_users_tooltip(): void;
  };

  // Teaching modes

  tuition: {
    /** False for a student and an actor that the teacher has locked. */
    can_edit_actor_in_tuition_mode(actor_id: string): boolean;
    /** Gives an actor the draggability that its lock and the teaching mode allow. */
    apply_actor_draggable(actor_id: string): void;
  };

  // Boards

  /** Lets the scripts of an actor be shown, whatever blocks they use. */
  define_unknown_blocks(actor_id: string): void;
  /** Gives a project without a board the board of that category. */
  switch_hardware_by_block_set(name: ToolboxSwitch): void;

  // Learning

  /** The guided project that is running. */
  get_current_guide_id(): string | undefined;
}

/** A part that nobody has supplied throws by its name. Without a page, `#document/testing/idle_parts.ts` stands in. */
export const editor_parts = new Proxy({} as EditorParts, {
  get(parts, name) {
    if (!(name in parts)) throw new Error(`The editor part "${String(name)}" is missing.`);
    return Reflect.get(parts, name);
  },
});

export function connect_editor_parts(parts: Partial<EditorParts>) {
  Object.assign(editor_parts, parts);
}

export const is_program_running = () => editor_parts.runtime.is_running();

/** Who is on an actor. Positions are pixels of the page. */
export type UsersTooltip = Point & {
  user_list: string[];
  bounds?: { top: number; left: number; right: number; bottom: number };
};

/** The fields of the shown blocks that name things of the project. */
type BlockReferences = {
  rename_references(kind: ReferenceKind, entity_id?: string): void;
  /** The fields show "?". */
  clear_references(id: string, kind: ReferenceKind): void;
  replace_field_values(old_value: string, value: string, kind: ReferenceKind): void;
  refresh_reference_labels(kind: ReferenceKind): void;
};

type Procedure = { name: string };

/** The project's own function blocks. */
type Procedures = {
  get_procedures(): ReadonlyMap<string, Procedure>;
  load_from_json(scripts: BlockDataJson, is_new: boolean): BlockDataJson;
  /** Gives the definitions that go with the scripts. */
  delete_from_json(scripts: BlockDataJson): Procedure[];
  update_callers_disabled(procedure: Procedure): void;
  /** Follows a co-editor's change of scripts, which are given as they are now. */
  analyze_op_and_update(op: JSONOpList, scripts: BlockDataJson): void;
};

type WorkspaceRecord = { id: string; scope: 'scene' | 'sprite'; workspace_offset?: Point };
