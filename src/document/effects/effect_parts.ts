import type { JSONOpList } from 'ot-json1';
import type { BlockDataJson } from '#plyk';
import type { CollElementType } from '../collaboration_terms.ts';
import type {
  AudioRecord,
  BlockShowState,
  CloudVariableRecord,
  CollUserState,
  Point,
  SceneRecord,
  StyleRecord,
  ToolboxSwitch,
  VariableRecord,
  VideoEntry,
} from '../project_document.ts';
import type { ReferenceKind } from '../references/entity_reference_fields.ts';
import type { TheatreActor } from '../theatre/theatre_records.ts';

type StageActor = { is_dragging(): boolean };
type StageStyle = { style_id: string; style_url: string; rotate_center: Point; adaptive?: boolean };

/** The stage. An id that it does not hold changes nothing. */
type Stage = {
  add_scene(id: string, scene: SceneRecord, make_current: boolean): void;
  remove_scene(id: string): void;
  goto_scene_by_id(id: string): void;
  get_current_scene_id(): string | undefined;
  /** Shows the scene if one is named, and gives a data URL. */
  screenshot(scene_id?: string): Promise<string>;
  renderer_resize(width: number, height: number): void;

  add_actor(id: string, scene_id: string, actor: TheatreActor): void;
  remove_actor(id: string): void;
  get_actor_by_id(id: string): StageActor | undefined;
  /** Gives an actor all its values at once. */
  update_actor_properties(actor: StageActor, record: TheatreActor, styles: Record<string, StyleRecord>): void;
  /** The last one is drawn on top. */
  update_actors_order(scene_id: string, actor_ids: string[]): void;
  show(id: string): void;
  hide(id: string): void;
  set_lock(id: string): void;
  set_unlock(id: string): void;
  set_x(id: string, x: number): void;
  set_y(id: string, y: number): void;
  set_scale(id: string, percent: number): void;
  set_rotation(id: string, radians: number): void;
  set_rotation_type(id: string, type: number): void;

  /** The frame around the selected actor. */
  get_editor(): { get_target_id(): string | undefined; get_is_dragging(): boolean } | undefined;
  hide_editor(): void;
  /** Ends a drag of that actor or monitor. */
  emit_break_event(id: string): void;

  /** With an owner, the owner shows it at once. */
  add_style(style: StageStyle, owner_id?: string, clear_cache?: boolean): Promise<unknown>;
  edit_style(style: StageStyle, owner_id: string): Promise<unknown>;
  remove_style(id: string): void;
  set_style(owner_id: string, style_id: string, rotate_center?: Point, adaptive?: boolean): void;
  set_style_rotate_center(owner_id: string, style_id: string, rotate_center: Point): void;

  /** Gives the video as the stage shows it. */
  add_video(video: VideoEntry): Promise<VideoEntry>;
  set_video_visibility(id: string, visible: boolean): void;
  set_video_position(id: string, position: Partial<Point>): void;
  set_video_scale(id: string, scale: number): void;

  remove_timer(): void;
  set_timer_visibility(visible: boolean): void;
  set_timer_position(position: Point): void;
  set_timer_scale(scale: number): void;

  add_variable(variable: VariableRecord, is_cloud?: boolean): void;
  remove_variable(id: string): void;
  get_variable(id: string): { is_dragging(): boolean } | undefined;
  set_variable_name(id: string, name: string): void;
  set_variable_value(id: string, value: unknown): void;
  set_variable_theme(id: string, theme: string): void;
  set_variable_visibility(id: string, visible: boolean): void;
  set_variable_offset(id: string, offset: Point): void;
  set_variable_position(id: string, position: Point): void;
  set_variable_scale(id: string, scale: number): void;
};

/** The fields of the shown blocks that name things of the project. */
type BlockReferences = {
  rename_references(old_name: string, name: string, kind: ReferenceKind, entity_id?: string, refresh?: boolean): void;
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

/** What document changes and entity selection ask of the parts of the editor that show the project. */
export type EffectParts = {
  stage: Stage;
  workspace_panel: {
    add_workspace(workspace: WorkspaceRecord): void;
    remove_workspace_by_id(entity_id: string): void;
    select_workspace_by_id(entity_id: string, options?: { with_loading: boolean }): void;
    reset_workspace_stack(entity_id: string): void;
    clear(): void;
  };
  block_references: BlockReferences;
  procedures: Procedures;
  /** Shows the timer on the stage, and gives the project one, when it has none. */
  show_stage_timer(): void;
  /** Draws the open flyout again. */
  refresh_toolbox_selection(): void;
  /** The block search over the whole project. It knows nothing until it has been opened. */
  get_global_block_searcher(): {
    get_is_inited(): boolean;
    refresh_by_remove_screen(scene_id: string): void;
    clear(): void;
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
  toolbox: {
    /** The switches that are on, and those that the scripts of these entities need. */
    get_toolbox_state_from_entity(
      entities: Record<string, { block_data_json?: BlockDataJson }>,
      mode: 'tpxp',
    ): Partial<BlockShowState>;
    is_hardware_toolbox(name: string): boolean;
    hide_chaff(): void;
    is_flyout_auto_close_setting_on(): boolean;
    select_category_by_key(key: string): void;
    is_category_selected(key: string): boolean;
  };
  init_extensions_for_toolbox(switches: Partial<BlockShowState>): Promise<unknown>;
  /** Makes the board of that category the project's board. */
  switch_hardware_by_block_set(name: ToolboxSwitch): void;
  remove_hardware_device(): void;
  set_diagram_config(stage_type: string): void;
  load_variable_font_by_condition(): void;
  select_entity_by_id(id: string, record_user_state?: boolean, immediate?: boolean): void;

  /** Gives a sound of the project to the player. */
  load_project_audio(sound: AudioRecord): Promise<unknown>;
  AudioPlayerModule: {
    unload(id: string): void;
    set_rate(id: string, rate: number): void;
    set_volume(id: string, volume: number): void;
  };
  midi_module: {
    /** Previews the pieces of the MIDI panel; nothing until the module is loaded. */
    get_midi_player(): { stop(): void; set_volume(volume: number): void } | undefined;
  };
  /** A block field that waits for the piece being made: it is handed the id once. */
  take_pending_midi_callback(): ((midi_id: string) => void) | undefined;
  /** Where a video that this editor has just added can be played from. It is given once. */
  take_pending_video_address(video_id: string): string | undefined;

  /** The store of the cloud-variable package. */
  cloud_variables: {
    get_variables(): Record<string, CloudVariableRecord>;
    delete_cv(id: string, cvid: string): void;
    assign_db(variables: Record<string, CloudVariableRecord>): void;
    set_cv_visibility(id: string, visible: boolean): void;
    set_cv_position(id: string, position: Point): void;
    set_cv_scale(id: string, scale: number): void;
    set_cv_offset(id: string, offset: Point): void;
  };

  coll_conflict_dialogs: {
    /** Tells that a co-editor is at work on what the user is about to remove, and goes on if the user wants to. */
    warning(on_ok: () => void): void;
    /** Tells that the co-editor of this name has removed what the user was on. */
    info(name: string): void;
  };
  co_editing: {
    /** Whether another co-editor is at work on a part of the project. */
    is_element_used_by_others(id: string, kind: CollElementType): boolean;
    hide_ot_users_tooltip(): void;
    rebuild_conflict_map(user_states: Record<string, CollUserState>): void;
    reapply_coll_actor_state(): void;
    refresh_workspace_user_list(): void;
  };
};
