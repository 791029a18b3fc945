// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { set_up_blocks, speak } from '#blocks/definitions/testing/small_project.ts';
import { open_document } from '#document/open_document.ts';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { en_US } from '#locales/en_US.ts';
import { type Block, type BlockDataJson, is_call, Plyk, Workspace, type WorkspaceSvg } from '#plyk';
import { get_workspace_data, WorkspaceData } from '../workspace/workspace_data.ts';
import { start_block_ot_adapter } from '../workspace/workspace_ot_adapter.ts';
import {
  init_procedures,
  load_scripts,
  project_procedures,
  register_procedure_category,
} from './project_procedures.ts';

const { answer } = vi.hoisted(() => ({ answer: { name: '' } }));
vi.mock('#blocks/toolbox/toolbox_builder.ts');
vi.mock('./procedure_dialogs.ts', () => ({
  ask_procedure_name: async () => answer.name,
  ask_parameter_name: async () => answer.name,
}));

speak(en_US, 'en');
set_up_blocks();
init_procedures();

/** The scripts of the scene and the mascot, and the workspace that shows either, with the history of each. */
function open() {
  const tpx = structuredClone(open_project());
  for (const entity of [tpx.theatre.scenes[SCENE], tpx.theatre.actors[MASCOT]])
    Object.assign(entity ?? {}, { block_data_json: { blocks: {}, connections: {}, comments: {} } });
  open_project(tpx);
  project_procedures.clear();
  const workspace = new Workspace() as WorkspaceSvg;
  Object.assign(workspace, { refresh_toolbox_selection() {}, register_toolbox_category_callback() {} });
  Plyk.mainWorkspace = workspace;
  for (const id of [SCENE, MASCOT]) get_workspace_data().set(id, new WorkspaceData(id, 'sprite'));
  const get_shown = () => app_store.get_state().theatre_state.current_entity;
  register_procedure_category(workspace);
  start_block_ot_adapter(get_shown);

  const scripts = (id: string) =>
    ({ ...open_document().theatre.scenes, ...open_document().theatre.actors })[id]?.block_data_json ??
    expect.fail('no scripts');
  function show(id: string) {
    Plyk.events.without(() => {
      workspace.clear();
      Plyk.json.json_to_workspace(scripts(id), workspace);
    });
    app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: id, current_scene: SCENE }));
    const { undo_stack = [], redo_stack = [] } = get_workspace_data().get(id) ?? {};
    workspace.set_undo_stack(undo_stack);
    workspace.set_redo_stack(redo_stack);
  }
  show(SCENE);

  const build = (element?: Element) => Plyk.xml.dom_to_block(element ?? expect.fail('no block'), workspace);
  const find = (name: string) =>
    workspace.get_block_by_id(project_procedures.get_procedure_by_name(name)?.def_id ?? '') ?? expect.fail(name);
  return {
    workspace,
    scripts,
    show,
    find,
    define: (name: string) =>
      build(Plyk.xml.text_to_dom(`<block type="procedures_2_defnoreturn"><field name="NAME">${name}</field></block>`)),
    call: (name: string) =>
      build(
        project_procedures
          .get_all_procedures_xml()
          .find((one) => one.querySelector('mutation')?.getAttribute('name') === name),
      ),
    async rename(name: string, new_name: string) {
      answer.name = new_name;
      find(name).get_field('NAME')?.show_editor();
      await vi.waitFor(() => find(new_name), { interval: 1 });
    },
    async add_parameter(name: string, parameter: string) {
      answer.name = parameter;
      find(name).addMutation?.();
      const get_names = () => project_procedures.get_procedure_param_names(name);
      await vi.waitFor(() => expect(get_names()).toContain(parameter), { interval: 1 });
    },
    /** Of all that the sprite has. */
    copy: (id: string) => Plyk.json.reset_element_ids(scripts(id)),
    paste: (copy: BlockDataJson) =>
      workspace.change(() => Plyk.json.json_to_workspace(load_scripts(copy, true), workspace)),
    /** As a user reads them: `jump speed 5`. */
    calls(id: string) {
      const { blocks, connections } = scripts(id);
      return Object.values(blocks)
        .filter(is_call)
        .map(({ id, fields, mutation, disabled }) => {
          const names = [...mutation.matchAll(/shadow name="(.*?)"/g)].map(([, name]) => name);
          const values = Object.keys(connections[id] ?? {}).map((child) => blocks[child]?.fields.NUM);
          return [fields.NAME, ...names.flatMap((name, index) => [name, values[index]]), disabled ? 'off' : []]
            .flat()
            .join(' ');
        });
    },
  };
}

test.each<[string, (editor: ReturnType<typeof open>) => Promise<void>, string]>([
  ['name', ({ rename }) => rename('jump', 'hop'), 'hop height 5'],
  ['parameter', ({ add_parameter }) => add_parameter('jump', 'speed'), 'jump height 5 speed 0'],
])('a call that undo brings back has the new %s of its function', async (_what, change, expected) => {
  const editor = open();
  const { workspace, show, calls } = editor;
  editor.define('jump');
  await editor.add_parameter('jump', 'height');
  show(MASCOT);
  const call = editor.call('jump');
  call.get_input_target_block('ARG0')?.set_field_value('NUM', '5');
  call.dispose();
  show(SCENE);
  await change(editor);
  show(MASCOT);
  workspace.undo();
  expect(calls(MASCOT)).toEqual([expected]);
  for (const redo of [true, false]) workspace.undo(redo);
  expect(calls(MASCOT)).toEqual([expected]);
  while (workspace.undo());
  expect(editor.scripts(MASCOT).blocks).toEqual({});
});

test('a call that was deleted after its function comes back with the name that the function has by now', async () => {
  const editor = open();
  const { workspace, show } = editor;
  const jump = editor.define('jump');
  show(MASCOT);
  const call = editor.call('jump');
  show(SCENE);
  workspace.get_block_by_id(jump.id)?.dispose();
  show(MASCOT);
  workspace.get_block_by_id(call.id)?.dispose();
  show(SCENE);
  workspace.undo();
  await editor.rename('jump', 'hop');
  show(MASCOT);
  workspace.undo();
  expect(editor.calls(MASCOT)).toEqual(['hop']);
});

test('what was done in a sprite can be undone after a function that it calls has changed', async () => {
  const editor = open();
  editor.define('jump');
  editor.show(MASCOT);
  editor.call('jump').set_comment_text('up');
  editor.show(SCENE);
  await editor.add_parameter('jump', 'height');
  editor.show(MASCOT);
  editor.workspace.undo();
  expect(editor.calls(MASCOT)).toEqual(['jump height 0']);
  expect(Object.values(editor.scripts(MASCOT).blocks)[0]?.comment).toBeNull();
});

test('undo and redo of all that was done to a function leave its calls in other sprites with their values', async () => {
  const editor = open();
  const { workspace } = editor;
  editor.define('jump');
  await editor.rename('jump', 'hop');
  await editor.add_parameter('hop', 'height');
  editor.show(MASCOT);
  editor.call('hop').get_input_target_block('ARG0')?.set_field_value('NUM', '5');
  editor.show(SCENE);
  while (workspace.undo());
  expect(editor.calls(MASCOT)).toEqual(['jump off']);
  while (workspace.undo(true));
  expect(editor.calls(MASCOT)).toEqual(['hop height 5']);
});

test('undo leaves a call with the function that has taken the place of a deleted one', async () => {
  const editor = open();
  const old = editor.define('jump');
  editor.show(MASCOT);
  editor.call('jump').set_comment_text('up');
  editor.show(SCENE);
  editor.workspace.get_block_by_id(old.id)?.dispose();
  editor.define('jump');
  await editor.rename('jump', 'hop');
  editor.show(MASCOT);
  editor.workspace.undo();
  expect(editor.calls(MASCOT)).toEqual(['hop']);
});

test('a function that gets the name of a deleted one gives the calls which that has left all their places', async () => {
  const editor = open();
  const old = editor.define('jump');
  editor.call('jump');
  editor.show(MASCOT);
  editor.call('jump');
  editor.show(SCENE);
  editor.workspace.get_block_by_id(old.id)?.dispose();
  editor.define('hop');
  await editor.add_parameter('hop', 'speed');
  await editor.rename('hop', 'jump');
  for (const id of [SCENE, MASCOT]) expect(editor.calls(id)).toEqual(['jump speed 0']);
});

test('a call stays on when undo takes the name of a deleted function from its own', async () => {
  const editor = open();
  const old = editor.define('jump');
  const left = editor.call('jump');
  old.dispose();
  editor.define('hop');
  editor.call('hop');
  await editor.rename('hop', 'jump');
  editor.workspace.undo();
  expect(editor.calls(SCENE)).toEqual(['jump off', 'hop']);

  // The other function was deleted under that name, too, and is back.
  editor.workspace.undo(true);
  editor.find('jump').dispose();
  for (const _step of ['delete', 'rename']) editor.workspace.undo();
  editor.workspace.get_block_by_id(left.id)?.set_comment_text('up');
  editor.workspace.undo();
  expect(editor.calls(SCENE)).toEqual(['jump off', 'hop']);
});

test('undone parameters of a new function leave the calls of a deleted one with its name as they were', async () => {
  const editor = open();
  const old = editor.define('jump');
  await editor.add_parameter('jump', 'height');
  editor.show(MASCOT);
  editor.call('jump').get_input_target_block('ARG0')?.set_field_value('NUM', '5');
  editor.show(SCENE);
  editor.workspace.get_block_by_id(old.id)?.dispose();
  editor.define('jump');
  const before = editor.scripts(MASCOT);
  for (const name of ['speed', 'power']) await editor.add_parameter('jump', name);
  expect(editor.calls(MASCOT)).toEqual(['jump speed 5 power 0']);
  for (const _name of ['power', 'speed']) editor.workspace.undo();
  expect(editor.scripts(MASCOT)).toEqual(before);
});

test.each<[string, (call: Block) => unknown]>([
  ['a new block', ({ workspace }) => workspace.new_block('math_number')],
  ['a note on a call', (call) => call.set_comment_text('up')],
])('undo of a removed parameter gives calls elsewhere their numbers back after %s', async (_what, edit) => {
  const editor = open();
  editor.define('jump');
  await editor.add_parameter('jump', 'height');
  editor.show(MASCOT);
  const call = editor.call('jump');
  call.get_input_target_block('ARG0')?.set_field_value('NUM', '5');
  editor.show(SCENE);
  const jump = editor.find('jump');
  editor.workspace.change(() => jump.removeMutation?.());
  expect(editor.calls(MASCOT)).toEqual(['jump']);
  editor.show(MASCOT);
  edit(editor.workspace.get_block_by_id(call.id) ?? expect.fail());
  editor.show(SCENE);
  editor.workspace.undo();
  expect(editor.calls(MASCOT)).toEqual(['jump height 5']);
});

test('a block that a removed parameter has set free stays where it is when undo changes it', async () => {
  const editor = open();
  const { workspace, scripts } = editor;
  editor.define('jump');
  await editor.add_parameter('jump', 'height');
  editor.show(MASCOT);
  const call = editor.call('jump');
  const height = workspace.new_block('math_number');
  call.get_input('ARG0')?.connection?.connect(height.output_connection ?? expect.fail('no plug'));
  height.set_comment_text('high');
  const inside = scripts(MASCOT).connections;
  editor.show(SCENE);
  const jump = editor.find('jump');
  workspace.change(() => jump.removeMutation?.());
  editor.show(MASCOT);
  const set_free = scripts(MASCOT).blocks[height.id];
  workspace.undo();
  expect(scripts(MASCOT).blocks[height.id]).toEqual({ ...set_free, comment: null });
  editor.show(SCENE);
  workspace.undo();
  expect(scripts(MASCOT).connections).toEqual(inside);
});

test('blocks in the places of parameters that are removed one by one lie above all scripts', async () => {
  const editor = open();
  editor.define('jump');
  for (const name of ['far', 'high']) await editor.add_parameter('jump', name);
  editor.show(MASCOT);
  const call = editor.call('jump');
  call.move_to(100, 500);
  editor.workspace.new_block('math_number');
  const ids = ['ARG0', 'ARG1'].map((input) => {
    const height = editor.workspace.new_block('math_number');
    call.get_input(input)?.connection?.connect(height.output_connection ?? expect.fail('no plug'));
    return height.id;
  });
  editor.show(SCENE);
  for (const _name of ids) editor.workspace.change(() => editor.find('jump').removeMutation?.());
  const { blocks } = editor.scripts(MASCOT);
  const scripts = Object.values(blocks).filter(({ parent_id }) => !parent_id);
  const from_the_top = scripts.toSorted((a, b) => a.location[1] - b.location[1]);
  expect(from_the_top.slice(0, 2).map(({ id }) => id)).toEqual(ids);
  expect(new Set(scripts.map(({ location }) => location[1])).size).toBe(scripts.length);
});

test.each<[string, (editor: ReturnType<typeof open>) => Promise<void>]>([
  [
    'made again',
    async ({ define, add_parameter }) => {
      define('jump');
      await add_parameter('jump', 'height');
    },
  ],
  ['replaced by another one', ({ rename }) => rename('hop', 'jump')],
  [
    'replaced by another one, which was renamed again',
    async ({ rename }) => {
      await rename('hop', 'jump');
      await rename('jump', 'hop');
    },
  ],
])('undo and redo leave calls elsewhere as they were when a deleted function was %s', async (_what, replace) => {
  const editor = open();
  const { workspace } = editor;
  editor.define('hop');
  for (const name of ['speed', 'power']) await editor.add_parameter('hop', name);
  const old = editor.define('jump');
  await editor.add_parameter('jump', 'height');
  editor.show(MASCOT);
  editor.call('jump').get_input_target_block('ARG0')?.set_field_value('NUM', '5');
  editor.show(SCENE);
  const steps = workspace.get_undo_stack().length;
  workspace.get_block_by_id(old.id)?.dispose();
  await replace(editor);
  const replaced = editor.calls(MASCOT);
  while (workspace.get_undo_stack().length > steps) workspace.undo();
  expect(editor.calls(MASCOT)).toEqual(['jump height 5']);
  while (workspace.undo(true));
  expect(editor.calls(MASCOT)).toEqual(replaced);
});

test('redo leaves a call elsewhere with its function, not with one that had the name before', async () => {
  const editor = open();
  const { workspace } = editor;
  editor.define('jump');
  await editor.rename('jump', 'hop');
  editor.define('jump');
  editor.show(MASCOT);
  editor.call('jump');
  editor.show(SCENE);
  while (workspace.undo());
  while (workspace.undo(true));
  expect(editor.calls(MASCOT)).toEqual(['jump']);
});

test('a call in another sprite stays there when its function goes with all scripts of its own', () => {
  const editor = open();
  const { workspace, scripts, show } = editor;
  editor.define('jump');
  const definition = scripts(SCENE);
  show(MASCOT);
  editor.call('jump');
  show(SCENE);
  project_procedures.delete_from_json(definition);
  project_procedures.update_callers_disabled(workspace);
  expect(workspace.get_all_blocks().map(({ type }) => type)).toEqual(['procedures_2_defnoreturn']);
  expect(editor.calls(MASCOT)).toEqual(['jump off']);
});

test('a copy of a call whose function was deleted runs again once undo brings that back', async () => {
  const editor = open();
  const old = editor.define('jump');
  await editor.add_parameter('jump', 'height');
  editor.show(MASCOT);
  editor.call('jump').get_input_target_block('ARG0')?.set_field_value('NUM', '5');
  editor.show(SCENE);
  editor.workspace.get_block_by_id(old.id)?.dispose();
  editor.show(MASCOT);
  editor.paste(editor.copy(MASCOT));
  editor.show(SCENE);
  editor.workspace.undo();
  expect(editor.calls(MASCOT)).toEqual(['jump height 5', 'jump height 5']);
});

test('a copy of a call stays with the function that has taken that over, also when undo gives this its own name', async () => {
  const editor = open();
  const old = editor.define('jump');
  editor.define('run');
  editor.show(MASCOT);
  editor.call('jump');
  const copy = editor.copy(MASCOT);
  editor.show(SCENE);
  editor.workspace.get_block_by_id(old.id)?.dispose();
  await editor.rename('run', 'jump');
  await editor.rename('jump', 'hop');
  editor.show(MASCOT);
  editor.paste(copy);
  expect(editor.calls(MASCOT)).toEqual(['hop', 'hop']);
  editor.show(SCENE);
  for (const _name of ['jump', 'run']) editor.workspace.undo();
  expect(editor.calls(MASCOT)).toEqual(['jump off', 'run']);
});
