/** What can be chosen for the workspace and for a block, in the order of the menus. */
import { get_select_workspace_service } from '#app/events/service_bus.ts';
import { app_store } from '#app/store/app_store.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { is_held_by_other } from '#document/entities/workspace_lock.ts';
import { open_document } from '#document/open_document.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';
import { get_scene_id_by_entity_id } from '#document/theatre/theatre_selectors.ts';
import { type BlockSvg, CALL_TYPES, I, type MenuEntry, type MenuItem, Plyk, type WorkspaceSvg } from '#plyk';
import { project_procedures } from '../procedures/project_procedures.ts';
import { scroll_block_into_view } from './scroll_block_into_view.ts';
import { redo, undo } from './undo_redo.ts';

const { WorkspaceOptionType, BlockOptionType, BlockVisibility } = I;

const entry = (name: string, key: string, callback: () => void, enabled = true): MenuEntry => ({
  name,
  text: Plyk.Msg[key] ?? key,
  enabled,
  callback,
});

/**
 * A menu is for editing: what a trial run shows goes first. The guided tutorial has no menus, nor have scripts that a
 * co-editor holds.
 */
export function prepare_menu() {
  const { tutorial_state, theatre_state } = app_store.get_state();
  if (tutorial_state.guide_v2 || is_held_by_other(theatre_state.current_entity)) return false;
  editor_parts.block_errors.hide_block_error();
  editor_parts.run_control.end_debug();
  return true;
}

export const workspace_menu: MenuItem<WorkspaceSvg>[] = [
  WorkspaceOptionType.PASTE,
  (workspace) => entry('undo', 'UNDO', undo, workspace.get_undo_stack().length > 0),
  (workspace) => entry('redo', 'REDO', redo, workspace.get_redo_stack().length > 0),
  WorkspaceOptionType.CLEAN_UP,
  WorkspaceOptionType.COPY_ALL,
  WorkspaceOptionType.DELETE_ALL,
  WorkspaceOptionType.GLOBAL_COMMENT,
];

const block_to_image = (block: BlockSvg) =>
  entry('block_to_image', 'CONVERT_BLOCK_TO_IMAGE', () => {
    block.unselect();
    editor_parts.show_block_to_image_dialog(block.id);
  });

/** A teacher chooses what the class sees. */
function block_visibility(block: BlockSvg) {
  if (app_store.get_state().switch_mode_dialog_states.current_mode !== 'teacher') return undefined;
  const root = block.get_root_block();
  const is_visible = root.visible === BlockVisibility.VISIBLE;
  const change = () => {
    root.set_chunk_visibility(is_visible ? BlockVisibility.TRANSLUCENT : BlockVisibility.VISIBLE);
    root.update_chunk_visibility();
  };
  const apart = 'border-top: 1px solid var(--hairline); margin-top: 5px; padding-top: 5px; height: 42px';
  return {
    ...entry('block_visibility', is_visible ? 'SET_BLOCK_INVISIBLE' : 'SET_BLOCK_VISIBLE', change),
    attr: { style: apart },
  };
}

/** The entity in whose scripts the user sees a function's definition; the one shown comes first. */
function find_entity_with_definition(def_id: string): string | undefined {
  const is_seen = (block: { visible: I.BlockVisibility }) =>
    Plyk.hooks.get_visibility(block) !== BlockVisibility.HIDDEN;
  const shown = Plyk.mainWorkspace?.get_block_by_id(def_id);
  if (shown) return is_seen(shown) ? app_store.get_state().theatre_state.current_entity : undefined;
  const { scenes, actors } = open_document().theatre;
  return Object.values({ ...scenes, ...actors }).find(({ id, block_data_json }) => {
    const definition = block_data_json?.blocks[def_id];
    return definition && is_seen(definition) && editor_parts.tuition.can_edit_actor_in_tuition_mode(id);
  })?.id;
}

function jump_to_procedure_definition(call: BlockSvg) {
  if (!CALL_TYPES.includes(call.type)) return undefined;
  const procedure = project_procedures.get_procedure_by_name(call.get_field_value('NAME') ?? '');
  const entity_id = procedure && !procedure.disabled ? find_entity_with_definition(procedure.def_id) : undefined;
  const jump = () => {
    if (procedure && entity_id) show_definition(procedure.def_id, entity_id);
  };
  return entry('jump_to_procedure_definaiton', 'JUMP_TO_PROCEDURE_DEFINATION', jump, entity_id !== undefined);
}

function show_definition(def_id: string, current_entity: string) {
  const show = () => {
    if (!Plyk.mainWorkspace?.get_block_by_id(def_id)) return;
    scroll_block_into_view(def_id);
    editor_parts.run_control.debug_block_stack(def_id);
  };
  const theatre = app_store.get_state().theatre_state;
  if (current_entity === theatre.current_entity) {
    show();
    return;
  }
  get_select_workspace_service().subscribe('jump_to_procedure_def', { callback: show }, { once: true });
  const current_scene = get_scene_id_by_entity_id(theatre, current_entity);
  app_store.dispatch(action_select_entity({ current_entity, current_scene }));
}

export const block_menu: MenuItem<BlockSvg>[] = [
  BlockOptionType.COPY_AND_PASTE,
  BlockOptionType.COPY,
  BlockOptionType.ADD_COMMENT,
  BlockOptionType.COLLAPSE,
  BlockOptionType.DELETE,
  block_to_image,
  block_visibility,
  jump_to_procedure_definition,
];
