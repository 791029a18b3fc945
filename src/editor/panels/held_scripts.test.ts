import { beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { new_scene_record } from '#document/entities/new_records.ts';
import { open_document } from '#document/open_document.ts';
import { MASCOT, MASCOT_GROUP, open_project, SCENE } from '#document/testing/open_project.ts';
import { set_theatre_state } from '#document/theatre/theatre_actions.ts';
import { action_lock_workspace } from '#features/realtime/workspace_lock_state.ts';
import { remove_scene } from './scenes/scene_commands.ts';
import { remove_group_and_actors } from './sprites/group_commands.ts';

vi.mock('#runtime/control/run_control.ts', () => ({ stop_if_running() {}, request_stop() {} }));

const hold = (...ids: string[]) =>
  app_store.dispatch(
    action_lock_workspace(Object.fromEntries(ids.map((id) => [id, { user_id: 8, workspace_id: id }]))),
  );
const confirm = () => app_store.get_state().dialog_state.setting.confirm_dialog_setting?.btn_right?.callback();
const has_actor = () => MASCOT in open_document().theatre.actors;

beforeEach(() => {
  open_project();
  app_store.dispatch(set_theatre_state({ current_scene: SCENE }));
  project_doc_ops.scene.add_scene(new_scene_record('Other', []));
  project_doc_ops.group.set_group(MASCOT_GROUP, { is_group: true });
});

test('the last scene stays when a co-editor deletes the others during the question', () => {
  hold();
  remove_scene(SCENE);
  project_doc_ops.scene.remove_scene(open_document().theatre.scenes_order[1] as string, 1);
  confirm();
  expect(open_document().theatre.scenes_order).toEqual([SCENE]);
});

test.each([
  ['group', () => remove_group_and_actors(MASCOT_GROUP)],
  ['scene', () => remove_scene(SCENE)],
])('a %s stays while a co-editor is at scripts in it, also when they begin during the question', (_, remove) => {
  hold();
  remove();
  hold(MASCOT);
  confirm();
  expect(has_actor()).toBe(true);
  hold();
  confirm();
  expect(has_actor()).toBe(false);
});
