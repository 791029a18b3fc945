import { app_store } from '#app/store/app_store.ts';
import { on_action } from '#app/store/on_action.ts';
import type { BlockDataJson } from '#plyk';
import { editor_parts } from '../editor_parts.ts';
import type { Point } from '../project_document.ts';
import {
  action_add_tpx_entity,
  action_reset_entities,
  action_select_entity,
  action_select_error_entity,
  type DocumentTheatre,
  type ErrorPlace,
} from './entity_actions.ts';
import {
  action_reset_theatre,
  action_set_current_theatre_entity_state,
  action_set_full_screen,
  action_set_theatre_entity,
  action_set_tpx_theatre_state,
  type EntitySelection,
} from './theatre_actions.ts';
import { theatre_view } from './theatre_mirror.ts';
import { get_shown_timer } from './theatre_records.ts';
import { get_scene_id_by_entity_id } from './theatre_selectors.ts';

const { dispatch, get_state } = app_store;

/** On the stage and in the panels. */
function show_entity(selection: EntitySelection) {
  const { current_entity, current_scene } = selection;
  dispatch(action_set_theatre_entity(selection));
  dispatch(action_set_current_theatre_entity_state({ current_entity, ...(current_scene && { current_scene }) }));
}

/** Those of entities that were selected in full screen come when that ends. */
function show_scripts() {
  const { current_entity, full_screen } = get_state().theatre_state;
  if (!full_screen) editor_parts.workspace_panel.select_workspace_by_id(current_entity, { with_loading: true });
}

function select_entity(selection: EntitySelection) {
  show_entity(selection);
  show_scripts();
}

function reset_entities() {
  editor_parts.workspace_panel.clear();
  dispatch(action_reset_theatre());
}

function take_over_scripts(
  scope: 'scene' | 'sprite',
  entities: Record<string, { id: string; workspace_offset?: Point; block_data_json?: BlockDataJson }>,
) {
  for (const { id, workspace_offset, block_data_json } of Object.values(entities)) {
    editor_parts.workspace_panel.add_workspace({ id, scope, workspace_offset });
    if (block_data_json) editor_parts.procedures.load_from_json(block_data_json, false);
  }
}

/** Workspaces and procedures come first: panels that redraw for the new theatre find them. */
function load_theatre(theatre: DocumentTheatre) {
  take_over_scripts('scene', theatre.scenes);
  take_over_scripts('sprite', theatre.actors);
  dispatch(
    action_set_tpx_theatre_state({
      ...theatre,
      scenes: theatre_view('scenes', theatre.scenes),
      actors: theatre_view('actors', theatre.actors),
      styles: theatre_view('styles', theatre.styles),
      timer: get_shown_timer(theatre.timer),
    }),
  );
}

function select_error_entity({ error_entity: current_entity, block_id, vorn_error, tavlon_error }: ErrorPlace) {
  const { block_errors, tuition } = editor_parts;
  // The scripts, and what is said there, would lie below.
  dispatch(action_set_full_screen({ full_screen: false }));
  // A class hears of it, and stays where it is.
  if (!tuition.can_edit_actor_in_tuition_mode(current_entity)) {
    block_errors.show_block_error_notice('', vorn_error, tavlon_error);
    return;
  }
  const place = { current_entity, current_scene: get_scene_id_by_entity_id(get_state().theatre_state, current_entity) };
  show_entity(place);
  editor_parts.workspace_panel.select_workspace_by_id(current_entity);
  block_errors.unhighlight_error_block();
  if (block_errors.highlight_error_block(block_id)) {
    block_errors.show_block_error_notice(block_id, vorn_error, tavlon_error);
  } else {
    console.warn('Error block not found!');
  }
}

/** Brings stage, workspace and store together whenever the selection or the project changes. */
export function entity_sagas() {
  on_action(action_select_entity, select_entity);
  on_action(action_set_full_screen, show_scripts);
  on_action(action_reset_entities, reset_entities);
  on_action(action_select_error_entity, select_error_entity);
  on_action(action_add_tpx_entity, load_theatre);
}
