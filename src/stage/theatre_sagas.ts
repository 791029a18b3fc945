import { app_store } from '#app/store/app_store.ts';
import { on_action } from '#app/store/on_action.ts';
import {
  action_reset_theatre,
  action_set_grid_visible,
  action_set_grid_visible_state,
  action_set_theatre_entity,
  type EntitySelection,
} from '#document/theatre/theatre_actions.ts';
import { get_stage_facade } from './facade/stage_facade.ts';

/** Only an exact `hide_entity_editor: false` hides the frame: callers rely on it. */
function show_entity({ current_entity, current_scene, hide_entity_editor, disable_edit_box }: EntitySelection) {
  const stage = get_stage_facade();
  if (current_scene) stage.goto_scene_by_id(current_scene);
  const { actors } = app_store.get_state().theatre_state;
  if (!disable_edit_box && actors[current_entity] && hide_entity_editor !== false) {
    stage.show_actor_editor(current_entity);
  } else stage.hide_editor();
}

/** Carries what the panels ask of the theatre to the stage. */
export function theatre_sagas() {
  on_action(action_set_grid_visible, (grid) => {
    get_stage_facade().set_grid_visible(grid.grid_visible);
    app_store.dispatch(action_set_grid_visible_state(grid));
  });
  on_action(action_set_theatre_entity, show_entity);
  on_action(action_reset_theatre, () => get_stage_facade().remove_all_scene());
}
