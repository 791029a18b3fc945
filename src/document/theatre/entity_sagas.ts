import { all, call, put, select, takeLatest } from 'typed-redux-saga';
import type { RootState } from '#app/store/app_store.ts';
import type { BlockDataJson } from '#plyk';
import { editor_parts } from '../editor_parts.ts';
import type { Point } from '../project_document.ts';
import {
  action_add_tpx_entity,
  action_reset_entities,
  action_select_entity,
  action_select_error_entity,
} from './entity_actions.ts';
import {
  action_reset_theatre,
  action_set_current_theatre_entity_state,
  action_set_theatre_entity,
  action_set_tpx_theatre_state,
} from './theatre_actions.ts';
import { theatre_view } from './theatre_mirror.ts';
import { get_shown_timer } from './theatre_records.ts';
import { get_scene_id_by_entity_id } from './theatre_selectors.ts';

function* select_entity({ payload }: ReturnType<typeof action_select_entity>) {
  const { current_entity, current_scene } = payload;
  yield* put(action_set_theatre_entity(payload));
  yield* put(action_set_current_theatre_entity_state({ current_entity, ...(current_scene && { current_scene }) }));
  const { full_screen } = yield* select((state: RootState) => state.theatre_state);
  if (!full_screen) editor_parts.workspace_panel.select_workspace_by_id(current_entity, { with_loading: true });
}

function* reset_entities() {
  yield* call(() => editor_parts.workspace_panel.clear());
  yield* put(action_reset_theatre());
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
function* load_theatre({ payload }: ReturnType<typeof action_add_tpx_entity>) {
  take_over_scripts('scene', payload.scenes);
  take_over_scripts('sprite', payload.actors);
  yield* put(
    action_set_tpx_theatre_state({
      ...payload,
      scenes: theatre_view('scenes', payload.scenes),
      actors: theatre_view('actors', payload.actors),
      styles: theatre_view('styles', payload.styles),
      timer: get_shown_timer(payload.timer),
    }),
  );
}

function* select_error_entity({ payload }: ReturnType<typeof action_select_error_entity>) {
  const { error_entity: current_entity, block_id, vorn_error, tavlon_error } = payload;
  const theatre = yield* select((state: RootState) => state.theatre_state);
  const place = { current_entity, current_scene: get_scene_id_by_entity_id(theatre, current_entity) };
  yield* put(action_set_theatre_entity(place));
  yield* put(action_set_current_theatre_entity_state(place));
  editor_parts.workspace_panel.select_workspace_by_id(current_entity);
  const { block_errors } = editor_parts;
  block_errors.unhighlight_error_block();
  if (block_errors.highlight_error_block(block_id)) {
    block_errors.show_block_error_notice(block_id, vorn_error, tavlon_error);
  } else {
    console.warn('Error block not found!');
  }
}

/** Brings stage, workspace and store together whenever the selection or the project changes. */
export function* entity_sagas() {
  yield* all([
    takeLatest(action_select_entity.match, select_entity),
    takeLatest(action_reset_entities.match, reset_entities),
    takeLatest(action_select_error_entity.match, select_error_entity),
    takeLatest(action_add_tpx_entity.match, load_theatre),
  ]);
}
