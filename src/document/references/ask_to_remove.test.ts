import { expect, test } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import type { BlockRecord } from '#plyk';
import { close_confirm } from '#ui_kit/dialogs/show_confirm.ts';
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { close_project } from '../project_info.ts';
import { MASCOT, open_project, SCENE } from '../testing/open_project.ts';
import { ask_to_remove } from './ask_to_remove.ts';
import { will_be_missed } from './block_data_references.ts';

const thing = { id: 'it', name: 'It' };
const naming_block = { type: 'get_current_scene', fields: { scene: thing.id } } as unknown as BlockRecord;

test.each([
  { reason: 'blocks use', is_used: true, is_own: false, is_other_project: false, removed: [0, 1] },
  { reason: 'the user has made', is_used: false, is_own: true, is_other_project: false, removed: [0, 1] },
  { reason: 'nobody misses', is_used: false, is_own: false, is_other_project: false, removed: [1, 1] },
  { reason: 'another project has, too,', is_used: true, is_own: true, is_other_project: true, removed: [0, 0] },
])('what $reason is removed when the user has said so', ({ is_used, is_own, is_other_project, removed }) => {
  open_project();
  close_confirm();
  const blocks: Record<string, BlockRecord> = is_used ? { naming: naming_block } : {};
  project_doc_ops.scene.set_scene_props_value(SCENE, { block_data_json: { blocks, connections: {}, comments: {} } });
  let count = 0;
  ask_to_remove('scene', thing, is_own)(() => count++);
  const before = count;
  if (is_other_project) close_project();
  const { display, setting } = app_store.get_state().dialog_state;
  if (display.confirm) setting.confirm_dialog_setting?.btn_right?.callback();
  expect([before, count]).toEqual(removed);
});

test.each([
  ['names it', 'get_current_scene', 'scene', SCENE],
  ['calls its function', 'procedures_2_callnoreturn', 'NAME', 'jump'],
])('a scene is missed by an actor that %s, unless both go', (_, type, field, name) => {
  open_project();
  const scripts = (block: object) => ({
    block_data_json: { blocks: { it: block as BlockRecord }, connections: {}, comments: {} },
  });
  const definition = { type: 'procedures_2_defnoreturn', fields: { NAME: 'jump' } };
  project_doc_ops.scene.set_scene_props_value(SCENE, scripts(definition));
  expect(will_be_missed([SCENE])).toBe(false);
  project_doc_ops.actor.set_actor_props(MASCOT, scripts({ type, fields: { [field]: name } }));
  expect([[SCENE], [SCENE, MASCOT]].map(will_be_missed)).toEqual([true, false]);
});
