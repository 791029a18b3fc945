import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { copy_group } from '#document/entities/groups.ts';
import { new_actor_record } from '#document/entities/new_records.ts';
import { open_document } from '#document/open_document.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '#document/testing/open_project.ts';
import { images_can_load } from '#document/testing/page_images.ts';
import { set_theatre_state } from '#document/theatre/theatre_actions.ts';
import { action_lock_workspace } from '#features/realtime/workspace_lock_state.ts';
import { create_group, remove_group_and_actors } from './group_commands.ts';

vi.mock('#runtime/control/run_control.ts', () => ({ stop_if_running() {}, request_stop() {} }));

test('an actor that a co-editor puts into a group during the question stays', () => {
  open_project();
  app_store.dispatch(set_theatre_state({ current_scene: SCENE }));
  project_doc_ops.group.set_group(MASCOT_GROUP, { is_group: true });
  remove_group_and_actors(MASCOT_GROUP);
  const theirs = new_actor_record({ name: 'Theirs', actors_styles: [], scene: SCENE });
  project_doc_ops.actor.copy_actor_in_group(theirs, MASCOT_GROUP, 0);
  app_store.get_state().dialog_state.setting.confirm_dialog_setting?.btn_right?.callback();
  const { actors, groups } = open_document().theatre;
  expect(Object.keys(actors)).toEqual([theirs.id]);
  expect(groups[MASCOT_GROUP]?.actors).toEqual([theirs.id]);
});

test('the group into which a co-editor puts an actor while its menu is open keeps its name', () => {
  open_project();
  project_doc_ops.group.set_group(MASCOT_GROUP, { is_group: true, name: 'Theirs' });
  create_group(MASCOT);
  expect(open_document().theatre.groups[MASCOT_GROUP]?.name).toBe('Theirs');
});

test('an actor that a teacher has hidden stays, with its group, when the class deletes that', () => {
  open_project();
  app_store.dispatch(set_theatre_state({ current_scene: SCENE }));
  project_doc_ops.group.set_group(MASCOT_GROUP, { is_group: true });
  const own = new_actor_record({ name: 'Own', actors_styles: [], scene: SCENE });
  project_doc_ops.actor.copy_actor_in_group(own, MASCOT_GROUP, 0);
  connect_editor_parts({
    tuition: { can_edit_actor_in_tuition_mode: (id) => id !== MASCOT, apply_actor_draggable() {} },
  });
  // The teacher may be at its scripts meanwhile.
  app_store.dispatch(action_lock_workspace({ [MASCOT]: { user_id: 8, workspace_id: MASCOT } }));

  remove_group_and_actors(MASCOT_GROUP);
  app_store.get_state().dialog_state.setting.confirm_dialog_setting?.btn_right?.callback();
  const { actors, groups } = open_document().theatre;
  expect(Object.keys(actors)).toEqual([MASCOT]);
  expect(groups[MASCOT_GROUP]?.actors).toEqual([MASCOT]);
});

test('a class copies a group without the actors that it does not see', async () => {
  images_can_load();
  open_project();
  app_store.dispatch(set_theatre_state({ current_scene: SCENE }));
  project_doc_ops.group.set_group(MASCOT_GROUP, { is_group: true });
  const own = new_actor_record({ name: 'Own', actors_styles: [], scene: SCENE });
  project_doc_ops.actor.copy_actor_in_group(own, MASCOT_GROUP, 0);
  connect_editor_parts({
    tuition: { can_edit_actor_in_tuition_mode: (id) => id !== MASCOT, apply_actor_draggable() {} },
  });
  const styles_before = open_document().theatre.styles;
  await copy_group(MASCOT_GROUP, SCENE);
  const { actors, groups, styles } = open_document().theatre;
  const copies = Object.keys(actors).filter((id) => id !== MASCOT && id !== own.id);
  expect(copies.map((id) => actors[id]?.name)).toEqual(['Own(1)']);
  expect(Object.values(groups).map((group) => group.actors)).toContainEqual(copies);
  expect(styles).toEqual(styles_before);
});
