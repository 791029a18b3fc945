import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { new_scene_record } from '#document/entities/new_records.ts';
import { open_document } from '#document/open_document.ts';
import { MASCOT_GROUP, open_project, SCENE } from '#document/testing/open_project.ts';
import { remove_scene } from './scene_commands.ts';

vi.mock('#runtime/control/run_control.ts', () => ({ stop_if_running() {} }));

test.each([
  ['actors, and no scripts of its own', true, false, true],
  ['scripts, and no actors', false, true, true],
  ['nothing', false, false, false],
])('a scene with %s goes after a question only if something would be lost', (_, has_actors, has_scripts, is_asked) => {
  open_project();
  app_store.dispatch(close_dialog({ dialog_type: 'confirm' }));
  project_doc_ops.scene.add_scene(new_scene_record('Other', []));
  if (!has_actors) project_doc_ops.group.remove_group(MASCOT_GROUP, SCENE, 0);
  const block_data_json = { blocks: {}, connections: {}, comments: {} };
  if (!has_scripts) project_doc_ops.scene.set_scene_props_value(SCENE, { block_data_json });

  remove_scene(SCENE, 0);
  expect(SCENE in open_document().theatre.scenes).toBe(is_asked);
  if (is_asked) app_store.get_state().dialog_state.setting.confirm_dialog_setting?.btn_right?.callback();
  expect(SCENE in open_document().theatre.scenes).toBe(false);
});
