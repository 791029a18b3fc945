import { connect_editor_parts, type EditorParts } from '../editor_parts.ts';

/**
 * An idle part also gives this function for a property that is no function in the real part, so
 * such a read is truthy, not undefined.
 */
const nothing = () => undefined;

/** A part whose functions do nothing, but for these. */
const idle = <Part extends object>(answers: NoInfer<Partial<Part>> = {}) =>
  new Proxy(answers, { get: (_, name) => Reflect.get(answers, name) ?? nothing }) as Part;

/** They stand in where there is no page, or only a part of one: import this before anything calls a part. */
export const idle_parts: EditorParts = {
  workspace_panel: idle(),
  workspace_ot_adapter: idle({
    op_generator: { generate_create_op: () => null, generate_move_op: () => null },
  }),
  block_references: idle(),
  // Hands the scripts back, since undefined would lose them for the caller.
  receive_scripts: (scripts) => scripts,
  procedures: idle({
    get_procedures: () => new Map(),
    load_from_json: (scripts) => scripts,
    delete_from_json: () => [],
  }),
  toolbox: idle({ get_toolbox_state_from_entity: () => ({}) }),
  refresh_toolbox_selection: nothing,
  stage: idle({
    // Another idle part, so that calls chained on the editor work, too.
    get_editor: () => idle(),
    get_next_cv_position: () => ({ x: 0, y: 0 }),
    place_copied_variables: (copies) => copies,
  }),
  show_stage_timer: nothing,
  runtime: { is_running: () => false, lists_get: () => [] },
  run_control: idle(),
  compile_driver: idle(),
  block_errors: idle(),
  set_style_panel_open: nothing,
  select_entity_by_id: nothing,
  is_project_name_editing: () => false,
  show_block_to_image_dialog: nothing,
  leave_painter_of: nothing,
  midi_module: idle(),
  show_midi_keyboard: nothing,
  publish: nothing,
  // Async, so that a caller can await it or chain on its promise.
  save_to_cloud: async () => undefined,
  join_work: async () => false,
  replace_shared_doc: nothing,
  coll_conflict_dialogs: idle(),
  co_editing: idle(),
  tuition: idle({ can_edit_actor_in_tuition_mode: () => true }),
  define_unknown_blocks: nothing,
  switch_hardware_by_block_set: nothing,
  get_current_guide_id: nothing,
};

connect_editor_parts(idle_parts);
