import { beforeAll, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { additions_have_ended } from '#document/additions.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { new_scene_record } from '#document/entities/new_records.ts';
import { open_document } from '#document/open_document.ts';
import type { SceneRecord, VariableRecord } from '#document/project_document.ts';
import { close_project } from '#document/project_info.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import { MASCOT_GROUP, open_project, SCENE } from '#document/testing/open_project.ts';
import { images_can_load } from '#document/testing/page_images.ts';
import { entity_sagas } from '#document/theatre/entity_sagas.ts';
import { get_scene_shot } from '#document/theatre/scene_view_cache.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import type { BlockRecord } from '#plyk';
import { add_copy_of_scene, add_scene, remove_scene, select_scene, update_thumbnail } from './scene_commands.ts';

vi.mock('#runtime/control/run_control.ts', () => ({ stop_if_running() {}, is_running: () => false }));

beforeAll(entity_sagas);

const no_scripts = { blocks: {}, connections: {}, comments: {} };
const naming_block = { type: 'get_current_scene', fields: { scene: SCENE } } as unknown as BlockRecord;

const own_list = {
  id: 'words',
  name: 'words',
  value: ['a'],
  is_global: false,
  current_entity: SCENE,
} as VariableRecord;

test.each(['an actor', 'scripts', 'a note', 'a list', 'a background', 'blocks elsewhere that name it', 'nothing'])(
  'a scene with %s goes after a question only if something would be lost',
  (holds) => {
    open_project();
    app_store.dispatch(close_dialog({ dialog_type: 'confirm' }));
    project_doc_ops.scene.add_scene({
      ...new_scene_record('Other', []),
      block_data_json: { ...no_scripts, ...(holds.startsWith('blocks') && { blocks: { naming: naming_block } }) },
    });
    if (holds !== 'an actor') project_doc_ops.group.remove_group(MASCOT_GROUP, SCENE, 0);
    if (holds !== 'scripts') project_doc_ops.scene.set_scene_props_value(SCENE, { block_data_json: no_scripts });
    if (holds === 'a note')
      project_doc_ops.scene.set_scene_props_value(SCENE, {
        block_data_json: { ...no_scripts, comments: { plan: {} as never } },
      });
    if (holds === 'a list') project_doc_ops.variable.add_variable(own_list);
    if (holds !== 'a background') project_doc_ops.scene.set_scene_props_value(SCENE, { styles: [] });

    const is_asked = holds !== 'nothing';
    remove_scene(SCENE);
    expect(SCENE in open_document().theatre.scenes).toBe(is_asked);
    // A co-editor moves it meanwhile.
    if (is_asked) project_doc_ops.scene.move_scene(0, 1);
    if (is_asked) app_store.get_state().dialog_state.setting.confirm_dialog_setting?.btn_right?.callback();
    expect(SCENE in open_document().theatre.scenes).toBe(false);
  },
);

test('a scene that is added as another project opens does not come into that', async () => {
  images_can_load();
  open_project();
  const adding = add_scene();
  close_project();
  open_project();
  await adding;
  await additions_have_ended();
  expect(open_document().theatre.scenes_order).toEqual([SCENE]);
});

test('the last of several scenes that are chosen quickly is shown at once, unless a co-editor has deleted it', async () => {
  open_project();
  // The image of the one before takes its time.
  Object.assign(editor_parts.stage, { get_current_scene_id: () => SCENE, screenshot: () => new Promise(() => {}) });
  app_store.dispatch(action_set_current_theatre_entity_state({ current_scene: SCENE, current_entity: SCENE }));
  const added = ['Second', 'Third', 'Fourth'].map((name) => new_scene_record(name, []));
  for (const scene of added) project_doc_ops.scene.add_scene(scene);
  const [second, third, fourth] = added.map(({ id }) => id) as [string, string, string];
  const choose = async (...ids: string[]) => {
    for (const id of ids) select_scene(id);
    await new Promise<void>((done) => queue_doc_task(done));
    return app_store.get_state().theatre_state.current_scene;
  };
  expect(await choose(second, third)).toBe(third);
  const choosing = choose(second, fourth);
  project_doc_ops.scene.remove_scene(fourth, open_document().theatre.scenes_order.indexOf(fourth));
  expect(await choosing).toBe(second);
});

test('a second click while a scene is being added adds no other, whichever image of the shown one is ready first', async () => {
  images_can_load();
  open_project();
  app_store.dispatch(action_set_current_theatre_entity_state({ current_scene: SCENE, current_entity: SCENE }));
  const shots: ((image: string) => void)[] = [];
  const screenshot = () => new Promise((done) => shots.push(done));
  Object.assign(editor_parts.stage, { get_current_scene_id: () => SCENE, screenshot });
  const clicks = [add_scene(), add_scene()];
  const finish_shot = () => shots.shift()?.('data:image/png;base64,');
  finish_shot();
  await vi.waitUntil(() => open_document().theatre.scenes_order.length > 1);
  await additions_have_ended();
  finish_shot();
  await Promise.all(clicks);
  await additions_have_ended();
  expect(open_document().theatre.scenes_order).toHaveLength(2);
});

test('the scene on the stage keeps its image when a copy of another takes its place', async () => {
  open_project();
  const other = new_scene_record('Other', []);
  const { id } = other;
  project_doc_ops.scene.add_scene(other);
  app_store.dispatch(action_set_current_theatre_entity_state({ current_scene: id, current_entity: id }));
  const screenshot = async () => 'data:image/png;base64,';
  Object.assign(editor_parts.stage, { get_current_scene_id: () => id, screenshot });
  await add_copy_of_scene(SCENE);
  await vi.waitFor(() => expect(get_scene_shot(id)).toContain('blob:'));
});

test('a scene that is left before the stage can draw keeps no image of the next one', async () => {
  open_project();
  const [left, next] = ['Left', 'Next'].map((name) => new_scene_record(name, [])) as [SceneRecord, SceneRecord];
  let shown = left.id;
  const screenshot = async () => 'data:image/png;base64,';
  Object.assign(editor_parts.stage, { get_current_scene_id: () => shown, is_starting: () => true, screenshot });
  const leaving = update_thumbnail(left.id);
  shown = next.id;
  await leaving;
  await update_thumbnail(next.id);
  expect([left.id, next.id].map((id) => get_scene_shot(id) !== '')).toEqual([false, true]);
});
