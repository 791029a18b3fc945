// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { open_document } from '#document/open_document.ts';
import type { StyleRecord, VariableRecord } from '#document/project_document.ts';
import { MASCOT, open_project, SCENE } from '#document/testing/open_project.ts';
import { action_set_current_theatre_entity_state } from '#document/theatre/theatre_actions.ts';
import { Plyk, Workspace, type WorkspaceSvg } from '#plyk';
import { project_procedures } from '../procedures/project_procedures.ts';
import { collect_belongings, settle_belongings } from './belongings.ts';
import { receive_scripts } from './receive_scripts.ts';

vi.mock('#blocks/toolbox/toolbox_builder.ts');

const read = (xml: string) => Plyk.json.workspace_dom_to_json(Plyk.xml.text_to_dom(`<xml>${xml}</xml>`));

const define = (name: string, id: string, parameter?: string) =>
  `<block type="procedures_2_defnoreturn" id="${id}"><field name="NAME">${name}</field>${
    parameter
      ? `<value name="PARAMS0"><block type="procedures_2_parameter" id="${id}_0"><field name="param_name">${parameter}</field></block></value>`
      : ''
  }</block>`;

const JUMP = define('jump', 'definition');
const CALL =
  '<block type="procedures_2_callnoreturn" id="call"><mutation name="jump"/><field name="NAME">jump</field></block>';
const call_of_jump = () => read(CALL);
const use_of_score = () => read('<block type="variables_get" id="use"><field name="VAR">score</field></block>');

/** Opens a project in which the mascot has these scripts and variables, and shows them. */
function open(scripts: string, variables: Partial<VariableRecord>[] = []) {
  const tpx = structuredClone(open_project());
  const block_data_json = read(scripts);
  Object.assign(tpx.theatre.actors[MASCOT] ?? {}, { block_data_json });
  const own = { type: 'any', position: { x: 0, y: 0 }, current_entity: MASCOT };
  tpx.variables = Object.fromEntries(variables.map((one) => [one.id, { ...own, ...one } as VariableRecord]));
  open_project(tpx);
  project_procedures.clear();
  project_procedures.load_from_json(block_data_json, false);
  app_store.dispatch(action_set_current_theatre_entity_state({ current_entity: MASCOT, current_scene: SCENE }));
}

test.each([
  ['its function under the new name', [define('hop', 'definition')], 'hop', 0],
  ['its function, though another one has the old name', [define('jump', 'new'), define('hop', 'definition')], 'hop', 0],
  ['its function with the arguments of now', [define('jump', 'definition', 'height')], 'jump', 1],
  ['the function of that name in another project', [define('jump', 'other', 'height')], 'jump', 1],
])('a pasted call calls %s', (_what, definitions, name, argument_count) => {
  open(JUMP);
  const copied = call_of_jump();
  const belongings = collect_belongings(copied);
  open(definitions.join(''));
  const settled = settle_belongings(copied, belongings, SCENE);
  const { blocks, connections } = project_procedures.load_from_json(settled, true);
  expect(blocks.call?.fields.NAME).toBe(name);
  expect(Object.keys(connections.call ?? {})).toHaveLength(argument_count);
  expect(Object.values(blocks).filter(({ type }) => type === 'procedures_2_defnoreturn')).toEqual([]);
});

test.each([
  ['of the project', { is_global: true }, ['score']],
  ['of the sprite itself', { is_global: false, current_entity: SCENE }, ['score']],
  ['of another sprite', { is_global: false }, ['score', 'score']],
])('scripts that use a variable %s find it where they arrive', (_whose, variable, names) => {
  open('', [{ id: 'score', name: 'score', ...variable }]);
  const copied = use_of_score();
  const belongings = { functions: new Map(), variables: Object.values(open_document().variables), styles: [] };
  const { blocks } = settle_belongings(copied, belongings, SCENE);
  const variables = open_document().variables;
  expect(Object.values(variables).map(({ name }) => name)).toEqual(names);
  const used = variables[blocks.use?.fields.VAR ?? ''];
  expect(used?.is_global || used?.current_entity === SCENE).toBe(true);
});

test.each([
  ['has it', 'score', ['score']],
  ['has another one of that name', 'points', ['points']],
  ['has none of that name', undefined, ['score']],
])('"score of the mascot" means the mascot\'s score in any scripts, where the mascot %s', (_, present, expected) => {
  const own = { name: 'score', is_global: false };
  open('', [{ id: 'score', ...own }]);
  const fields = `<field name="sprite">${MASCOT}</field><field name="attribute">score</field>`;
  const copied = read(`<block type="get_3" id="use">${fields}</block>`);
  const belongings = collect_belongings(copied);
  open('', present ? [{ id: present, ...own }] : []);
  const { blocks } = settle_belongings(copied, belongings, SCENE);
  expect([blocks.use?.fields.attribute]).toEqual(expected);
  expect(Object.values(open_document().variables)).toMatchObject([{ id: expected[0], current_entity: MASCOT }]);
});

test.each([
  ['has one of that name', 'Jump', 'own'],
  ['has none of that name', 'Sleep', 'jump'],
])('scripts that switch to a style arrive where the entity %s', (_, name, expected) => {
  open('');
  const { theatre } = structuredClone(open_document());
  const used = { ...Object.values(theatre.styles)[0], id: 'jump', name: 'Jump' } as StyleRecord;
  Object.assign(theatre.styles, { jump: used, own: { ...used, id: 'own', name } });
  Object.assign(theatre.actors[MASCOT] ?? {}, { styles: ['jump'] });
  Object.assign(theatre.scenes[SCENE] ?? {}, { styles: ['own'] });
  open_project({ ...open_document(), theatre });
  const copied = read('<block type="set_costume_by_id" id="use"><field name="sid">jump</field></block>');
  const { blocks } = settle_belongings(copied, collect_belongings(copied), SCENE);
  expect(blocks.use?.fields.sid).toBe(expected);
});

test('the calls of a function run again when it comes back into the project', async () => {
  Plyk.mainWorkspace = new Workspace() as WorkspaceSvg;
  open(CALL.replace('id=', 'disabled="true" id='));
  const scripts = receive_scripts(read(JUMP), SCENE);
  project_doc_ops.scene.set_scene_props_value(SCENE, { block_data_json: scripts });
  const calls = () => open_document().theatre.actors[MASCOT]?.block_data_json.blocks;
  await vi.waitFor(() => expect(calls()).toMatchObject({ call: { disabled: null } }));
});
