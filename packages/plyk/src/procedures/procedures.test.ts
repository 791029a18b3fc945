import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { events } from '../change/event_service.ts';
import type { Block } from '../model/block.ts';
import { Workspace } from '../model/workspace.ts';
import { Plyk } from '../plyk.ts';
import { json } from '../stored/json.ts';
import { new_record } from '../stored/record.ts';
import { xml } from '../stored/xml.ts';
import { define_test_blocks, reread } from '../utils/test_support.ts';
import { register_procedure_blocks } from './procedure_blocks.ts';
import { ProcedureManager } from './procedure_manager.ts';
import { find_procedures } from './procedure_records.ts';
import { index_functions, with_functions } from './true_calls.ts';

const manager = new ProcedureManager(() => []);
const answers = { name: '', param: '' };
let workspace = new Workspace();

beforeAll(() => {
  define_test_blocks();
  register_procedure_blocks(
    Plyk,
    manager,
    async () => answers.name,
    async () => ({ param_name: answers.param }),
  );
});

beforeEach(() => {
  vi.clearAllMocks();
  manager.clear();
  workspace = new Workspace();
  manager.register_default_procedure_events(workspace);
});

/** A block is built anew when its mutation changes. */
const live = ({ id }: Block) => workspace.get_block_by_id(id) ?? expect.fail('no block');
const build = (text: string) => xml.dom_to_block(xml.text_to_dom(text), workspace);

function define(name: string) {
  return build(`<block type='procedures_2_defnoreturn'><field name='NAME'>${name}</field></block>`);
}

/** The calls as the toolbox offers them: without and with a result. */
function call(name: string) {
  const calls = manager.get_all_procedures_xml().slice(2);
  return calls
    .filter((element) => element.querySelector('mutation')?.getAttribute('name') === name)
    .map((element) => xml.dom_to_block(element, workspace)) as [Block, Block];
}

function call_itself(definition: Block) {
  const [statement] = call('jump');
  const body = definition.get_input('STACK')?.connection;
  body?.connect(statement.previous_connection ?? expect.fail('no plug'));
  return { definition, call_id: statement.id };
}

test('a new name and a new parameter reach every call in one step', async () => {
  const definition = define('jump');
  const [statement] = call('jump');

  answers.name = 'hop';
  live(definition).get_field('NAME')?.show_editor();
  await vi.waitFor(() => expect(live(definition).get_field_value('NAME')).toBe('hop'));
  expect(live(statement).get_field_value('NAME')).toBe('hop');

  answers.param = "it's high";
  live(definition).addMutation?.();
  await vi.waitFor(() => expect(manager.get_procedure_param_names('hop')).toEqual(["it's high"]));
  expect(live(statement).get_input_target_block('ARG0')).toMatchObject({ type: 'math_number' });
  const grown = reread(workspace);
  const copy = new Workspace();
  json.json_to_workspace(grown, copy);
  expect(reread(copy)).toEqual(grown);
  const parameter = copy.get_all_blocks().find(({ type }) => type === 'procedures_2_stable_parameter');
  expect(parameter?.is_deletable()).toBe(false);

  workspace.undo();
  workspace.undo();
  expect(workspace.get_block_by_id(statement.id)?.to_string()).toBe('jump');
  workspace.undo(true);
  workspace.undo(true);
  expect(reread(workspace)).toEqual(grown);
});

test('a folded call keeps a new parameter out of sight', async () => {
  const definition = define('jump');
  const [statement] = call('jump');
  statement.set_collapsed(true);
  answers.param = 'height';
  live(definition).addMutation?.();
  await vi.waitFor(() => expect(manager.get_procedure_param_names('jump')).toEqual(['height']));
  expect(live(statement).get_input('ARG0')?.visible).toBe(false);
});

test('undo and redo of a name and a parameter reach a call that a co-editor has put there since', async () => {
  const definition = define('jump');
  answers.name = 'hop';
  live(definition).get_field('NAME')?.show_editor();
  await vi.waitFor(() => expect(live(definition).get_field_value('NAME')).toBe('hop'));
  answers.param = 'height';
  live(definition).addMutation?.();
  await vi.waitFor(() => expect(manager.get_procedure_param_names('hop')).toEqual(['height']));
  let id = '';
  events.without(() => {
    id = call('hop')[0].id;
  });
  manager.load_from_json(reread(workspace), false);
  const take = (redo: boolean) => {
    workspace.undo(redo);
    const statement = workspace.get_block_by_id(id);
    return [statement?.to_string(), statement?.disabled];
  };
  const taken = [false, false, true, true].map(take);
  expect(taken).toEqual([
    ['hop', false],
    ['jump', false],
    ['hop', false],
    ['hop height 0', false],
  ]);
});

test('a new function takes the arguments in calls of a deleted one with its name for its own parameters', async () => {
  const add_parameter = async (definition: Block, name: string) => {
    answers.param = name;
    live(definition).addMutation?.();
    await vi.waitFor(() => expect(manager.get_procedure_param_names('jump')).toContain(name));
  };
  const old = define('jump');
  await add_parameter(old, 'height');
  const [statement] = call('jump');
  live(statement).get_input_target_block('ARG0')?.set_field_value('NUM', '5');
  old.dispose();

  await add_parameter(define('jump'), 'speed');
  expect(live(statement).to_string()).toBe('jump speed 5');
  expect(reread(workspace).blocks[statement.id]?.mutation).toContain('speed');
  for (const _step of ['speed', 'jump']) workspace.undo();
  expect(workspace.get_block_by_id(statement.id)?.to_string()).toBe('jump height 5');
});

test('a copy of a call leaves it the block that waits for a parameter to return', async () => {
  const definition = define('jump');
  answers.param = 'height';
  live(definition).addMutation?.();
  await vi.waitFor(() => expect(manager.get_procedure_param_names('jump')).toEqual(['height']));
  const with_parameter = index_functions(find_procedures(reread(workspace)).procedures);
  const [statement] = call('jump');
  const cover = build("<block type='math_number'/>");
  statement.get_input('ARG0')?.connection?.connect(cover.output_connection ?? expect.fail('no plug'));
  workspace.change(() => live(definition).removeMutation?.());

  const { blocks, connections, comments } = reread(workspace);
  const { [statement.id]: record = expect.fail('no call') } = blocks;
  const copy = json.reset_element_ids({ blocks: { [record.id]: record }, connections: {}, comments: {} });
  const returned = with_functions(
    { blocks: { ...copy.blocks, ...blocks }, connections: { ...copy.connections, ...connections }, comments },
    with_parameter,
  );
  expect(returned.blocks[cover.id]?.parent_id).toBe(statement.id);
});

test('undone together, a new function and the end of the old one with its name leave the calls as they were', async () => {
  const old = define('jump');
  const [statement] = call('jump');
  const elsewhere = new Workspace();
  const source = manager.get_all_procedures_xml()[2] ?? expect.fail('no call');
  const stored = xml.dom_to_block(source, elsewhere);
  manager.load_from_json(json.workspace_to_json(elsewhere), true);
  const called = () => [statement, stored].map(({ id }) => manager.get_procedure_by_caller_id(id)?.def_id);
  const is_off = () => workspace.get_block_by_id(statement.id)?.disabled;

  old.dispose();
  const definition = define('new');
  for (const name of ['jump', 'new']) {
    answers.name = name;
    live(definition).get_field('NAME')?.show_editor();
    await vi.waitFor(() => expect(live(definition).get_field_value('NAME')).toBe(name));
    expect(called()).toEqual([definition.id, definition.id]);
  }
  workspace.undo();
  workspace.undo();
  expect([called(), is_off()]).toEqual([[undefined, undefined], true]);
  workspace.undo();
  workspace.undo();
  expect([called(), is_off()]).toEqual([[old.id, old.id], false]);
});

test('calls run only while their definition exists, and give a result only where it gives one', () => {
  const definition = define('jump');
  const [statement, reporter] = call('jump');
  const disabled = () => [live(statement).disabled, live(reporter).disabled];
  expect(disabled()).toEqual([false, true]);

  const result = build("<block type='procedures_2_return_value'/>");
  const body = definition.get_input('STACK')?.connection;
  body?.connect(result.previous_connection ?? expect.fail('no plug'));
  expect(disabled()).toEqual([false, false]);
  expect(manager.get_procedure_by_caller_id(reporter.id)).toMatchObject({ def_id: definition.id, return_count: 1 });

  definition.dispose();
  expect(disabled()).toEqual([true, true]);
  workspace.undo();
  expect(disabled()).toEqual([false, false]);
});

test('calls that come into other scripts are disabled there, too, when their function gives no result', () => {
  define('jump');
  const other = new Workspace();
  events.without(() => {
    for (const element of manager.get_all_procedures_xml().slice(2)) xml.dom_to_block(element, other);
  });
  const { blocks } = manager.load_from_json(json.workspace_to_json(other), true);
  expect(Object.values(blocks).map(({ disabled }) => disabled)).toEqual([null, true]);
});

test('scripts from outside get free names for their procedures, calls included', () => {
  define('jump');
  const other = new Workspace();
  const source = xml.text_to_dom("<block type='procedures_2_defnoreturn'><field name='NAME'>jump</field></block>");
  events.without(() => {
    xml.dom_to_block(source, other);
    xml.dom_to_block(manager.get_all_procedures_xml()[2] ?? expect.fail('no call'), other);
  });
  const kept = json.reset_element_ids(json.workspace_to_json(other));

  const renamed = Object.values(manager.load_from_json(kept, true).blocks);
  expect(renamed.map(({ fields }) => fields.NAME)).toEqual(['jump2', 'jump2']);
  expect(renamed[1]?.mutation).toContain('name="jump2"');
  expect(manager.get_occupied_procedure_names()).toEqual(['jump', 'jump2']);
  expect(define('jump').get_field_value('NAME')).toBe('jump3');
  expect(define('jump3').get_field_value('NAME')).toBe('jump4');

  expect(manager.delete_from_json(kept)).toMatchObject([{ name: 'jump2' }]);
  expect(manager.get_callers().size).toBe(0);
});

test('a definition that an undo brings back gets another name when its own is taken by now', () => {
  const { definition, call_id } = call_itself(define('jump'));
  definition.dispose();
  const elsewhere = workspace;
  workspace = new Workspace();
  manager.register_default_procedure_events(workspace);
  define('jump');
  const [statement] = call('jump');

  elsewhere.undo();
  expect(elsewhere.get_block_by_id(definition.id)?.get_field_value('NAME')).toBe('jump2');
  expect(elsewhere.get_block_by_id(call_id)?.get_field_value('NAME')).toBe('jump2');
  expect(manager.get_procedure_by_caller_id(call_id)).toMatchObject({ def_id: definition.id, name: 'jump2' });
  expect(manager.get_procedure_by_caller_id(statement.id)?.name).toBe('jump');
});

test('a stored call keeps the text that stands in for its argument', () => {
  const mutation = "<mutation name='say'><procedures_2_parameter_shadow name='word' value='hi'/></mutation>";
  const shadow = "<shadow type='text'><field name='TEXT'>hi</field></shadow>";
  const stored = `${mutation}<value name='ARG0'>${shadow}</value>`;
  const statement = build(`<block type='procedures_2_callnoreturn'>${stored}</block>`);
  const cover = build("<block type='text'/>");
  statement.get_input('ARG0')?.connection?.connect(cover.output_connection ?? expect.fail('no plug'));
  cover.dispose();
  expect(live(statement).to_string()).toBe('say word hi');
  expect(reread(workspace).blocks[statement.id]?.mutation).toContain('value="hi"');
});

test('a call from a damaged file asks for no more places than a function can have', () => {
  const call = new_record('procedures_2_callnoreturn', 'call', null);
  const scripts = {
    connections: {},
    comments: {},
    blocks: { call: { ...call, mutation: '<mutation '.repeat(10_000) } },
  };
  expect(Object.keys(with_functions(scripts, index_functions([])).blocks).length).toBeLessThan(200);
});
