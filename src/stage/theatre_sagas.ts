import { all, put, select, takeLatest } from 'typed-redux-saga';
import type { RootState } from '#app/store/app_store.ts';
import {
  action_reset_theatre,
  action_set_grid_visible,
  action_set_grid_visible_state,
  action_set_theatre_entity,
} from '#document/theatre/theatre_actions.ts';
import { get_stage_facade } from './facade/stage_facade.ts';

function* set_grid_visible({ payload }: ReturnType<typeof action_set_grid_visible>) {
  get_stage_facade().set_grid_visible(payload.grid_visible);
  yield* put(action_set_grid_visible_state(payload));
}

/** Only an exact `hide_entity_editor: false` hides the frame: callers rely on it. */
function* show_entity({ payload }: ReturnType<typeof action_set_theatre_entity>) {
  const { current_entity, current_scene, hide_entity_editor, disable_edit_box } = payload;
  const stage = get_stage_facade();
  if (current_scene) stage.goto_scene_by_id(current_scene);
  const { actors } = yield* select((state: RootState) => state.theatre_state);
  if (!disable_edit_box && actors[current_entity] && hide_entity_editor !== false) {
    stage.show_actor_editor(current_entity);
  } else stage.hide_editor();
}

/** Carries what the panels ask of the theatre to the stage. */
export function* theatre_sagas() {
  yield* all([
    takeLatest(action_set_grid_visible.match, set_grid_visible),
    takeLatest(action_set_theatre_entity.match, show_entity),
    takeLatest(action_reset_theatre.match, () => get_stage_facade().remove_all_scene()),
  ]);
}
