/*
 * Maps each command name of a guide step to a call that changes the editor, through its parts or
 * through the store, so that the steps themselves stay plain data.
 */
import { app_store } from '#app/store/app_store.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { get_scene_actor_ids } from '#document/entities/scene_actors.ts';
import { action_select_entity } from '#document/theatre/entity_actions.ts';
import type { GuideCommand } from './guide_projects.ts';

/** What a step does to the editor when it begins. */
export const guide_commands: Record<GuideCommand, () => void> = {
  expand_style_panel: () => editor_parts.set_style_panel_open(true),
  collapse_style_panel: () => editor_parts.set_style_panel_open(false),
  select_first_actor() {
    const [current_entity] = get_scene_actor_ids(app_store.get_state().theatre_state.current_scene);
    // A scene without actors gives no id, and the selection stays as it is.
    if (current_entity) app_store.dispatch(action_select_entity({ current_entity, disable_edit_box: true }));
  },
};
