import type { Doc, JSONOpList } from 'ot-json1';
import { expect, test } from 'vitest';
import { apply_ops, changes_between, map_scripts, record_defaults, scripts_in } from '#coll';
import { MASCOT, SCENE } from '#document/testing/open_project.ts';
import { functions_in, PROCEDURE_BLOCK_TYPES, with_functions } from '#plyk';
import { create_document_tables, SharedDocument } from '../../../services/collaboration/shared_document.ts';
import { Database } from '../../../services/database.ts';
import { add_actor, project } from './every_cut/edits.ts';
import { calls_in } from './ledger.ts';
import { sent } from './line.ts';
import { Friend, OneProcess } from './one_process.ts';

const { DEF, CALL_NORETURN } = PROCEDURE_BLOCK_TYPES;

const block = (type: string, id: string, NAME: string, mutation = '') =>
  ({ ...record_defaults.block(), type, id, fields: { NAME }, mutation }) as unknown as Doc;
const call = (id: string, NAME: string, function_id: string) =>
  block(CALL_NORETURN, id, NAME, `<mutation name="${NAME}" id="${function_id}" function="${function_id}"/>`);
const in_scene = (id: string): JSONOpList => ['theatre', 'scenes', SCENE, 'block_data_json', 'blocks', id];
const add = (type: string, id: string, name: string): JSONOpList => [...in_scene(id), { i: block(type, id, name) }];
const add_call = (id: string, name: string, function_id: string): JSONOpList => [
  ...in_scene(id),
  { i: call(id, name, function_id) },
];
const rename = (id: string, i: string): JSONOpList => [...in_scene(id), 'fields', 'NAME', { r: true, i }];

const add_parameter = (id: string): JSONOpList => [
  ...in_scene(id),
  'mutation',
  { r: true, i: '<mutation><arg name="far"/></mutation>' },
];

const input = (input_name: string) => ({ type: 'input', input_type: 'value', input_name });

/** A copy of a sprite brings its functions with it. */
function add_actor_with_function(name: string): JSONOpList[] {
  const ops = sent(add_actor('new'));
  const [, [, , , change]] = ops as unknown as [unknown, [string, string, string, { i: { block_data_json: object } }]];
  change.i.block_data_json = { blocks: { copy: block(DEF, 'copy', name) }, connections: {}, comments: {} };
  return ops;
}

const define_in_actor = (name: string): JSONOpList[] => [
  ['theatre', 'actors', MASCOT, 'block_data_json', 'blocks', 'theirs', { i: block(DEF, 'theirs', name) }],
];

test.each<[string, JSONOpList[], JSONOpList[], string[]]>([
  ['make functions of one name', define_in_actor('jump'), [add(DEF, 'mine', 'jump')], ['theirs jump', 'mine jump2']],
  ['name functions alike', [rename('first', 'jump')], [rename('second', 'jump')], ['first jump', 'second jump2']],
  ['copy and make one', define_in_actor('jump'), add_actor_with_function('jump'), ['theirs jump', 'copy jump2']],
  ['rename and call one', [rename('first', 'jump')], [add_call('mine', 'first', 'first')], ['first jump', 'mine jump']],
  [
    'name one, and delete it beside a call of another',
    [rename('first', 'jump')],
    [[...in_scene('first'), { r: true }], add_call('mine', 'second', 'second')],
    ['mine second'],
  ],
  [
    'give one another name, and its old one to another',
    [rename('first', 'jump'), rename('second', 'first')],
    [add_call('mine', 'first', 'first')],
    ['first jump', 'second first', 'mine jump'],
  ],
])('two %s at the same moment', async (_, theirs, mine, expected) => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.edit(add(DEF, 'first', 'first'), add(DEF, 'second', 'second'));
  await work.calm_down();
  // Neither holds the scripts.
  for (const friend of [a, b]) friend.is_elsewhere = true;
  a.edit(...theirs);
  b.edit(...mine);
  await work.calm_down();
  const { scenes, actors } = work.document.theatre;
  const named = Object.values({ ...scenes, ...actors }).flatMap(({ block_data_json }) =>
    Object.values(block_data_json.blocks).map(({ id, fields }) => `${id} ${fields.NAME}`),
  );
  expect(named).toEqual(expect.arrayContaining(expected));
});

test('of two who give one function a parameter at the same moment, one joins the other’s', () => {
  const db = new Database(':memory:');
  create_document_tables(db);
  const work = new SharedDocument(db, 1);
  work.replace(project);
  work.submit(1, 0, [add(DEF, 'first', 'first')]);
  const { revision } = work;
  work.submit(1, revision, [add_parameter('first')]);
  expect(() => work.submit(2, revision, [add_parameter('first')])).toThrow('parameters');
});

test('a call is on while its function exists, though its own scripts travel alone and may never arrive', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  const is_off = async () => {
    await work.calm_down();
    const [here, there] = [a, b].map(({ store }) => store.getDoc()?.theatre.scenes[SCENE]?.block_data_json.blocks.call);
    expect(here).toEqual(there);
    return here?.disabled;
  };
  await work.calm_down();
  a.edit(add(CALL_NORETURN, 'call', 'jump'));
  expect(await is_off()).toBe(true);
  a.edit(...define_in_actor('jump'));
  expect(await is_off()).toBeNull();
  a.edit(['theatre', 'actors', MASCOT, 'block_data_json', 'blocks', 'theirs', { r: true }]);
  expect(await is_off()).toBe(true);
});

test('a call on its way runs the function that its author meant, though its old name goes to another', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.edit(add(DEF, 'first', 'first'));
  await work.calm_down();
  // Neither holds the scripts.
  for (const friend of [a, b]) friend.is_elsewhere = true;
  async function let_pass(...lanes: string[]) {
    // Messages go out only then.
    await null;
    for (const lane of lanes) await work.next(lane);
  }
  b.edit(add_call('call', 'first', 'first'));
  a.edit(rename('first', 'jump'));
  await let_pass('a sends', 'a hears', 'b hears');
  a.edit(add(DEF, 'second', 'first'));
  await let_pass('a sends', 'b hears');
  await work.calm_down();
  const { blocks } = work.document.theatre.scenes[SCENE]?.block_data_json ?? {};
  expect([blocks?.first, blocks?.second, blocks?.call].map((one) => one?.fields.NAME)).toEqual([
    'jump',
    'first',
    'jump',
  ]);
});

test('a call whose function is deleted runs no other on the way, though that has its old name', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.edit(add(DEF, 'first', 'jump'), add_call('call', 'jump', 'first'));
  await work.calm_down();
  b.go_offline();
  await work.calm_down();
  b.edit(rename('first', 'hop'), rename('call', 'hop'));
  b.edit(...define_in_actor('jump'));
  a.edit([...in_scene('first'), { r: true }]);
  await work.calm_down();
  b.go_online();
  do {
    await work.next();
    const { call } = work.document.theatre.scenes[SCENE]?.block_data_json.blocks ?? {};
    expect(call?.disabled).toBe(true);
  } while (work.events.length > 0);
});

test('half an edit of an older editor is made good', async () => {
  const work = new OneProcess(project);
  const friend = new Friend(work);
  friend.join();
  await work.calm_down();
  friend.edit(
    add(DEF, 'first', 'first'),
    [...in_scene('parameter'), { i: { ...record_defaults.block(), id: 'parameter', fields: { param_name: 'far' } } }],
    ['theatre', 'scenes', SCENE, 'block_data_json', 'connections', 'first', { i: { parameter: input('PARAMS0') } }],
    add(CALL_NORETURN, 'call', 'first'),
    // Of this one, only the mutation is missing.
    add(CALL_NORETURN, 'filled', 'first'),
    [...in_scene('zero'), { i: { ...record_defaults.block(), id: 'zero', is_shadow: true, parent_id: 'filled' } }],
    ['theatre', 'scenes', SCENE, 'block_data_json', 'connections', 'filled', { i: { zero: input('ARG0') } }],
  );
  await work.calm_down();
  const { blocks, connections } = work.document.theatre.scenes[SCENE]?.block_data_json ?? {};
  expect(connections).toMatchObject({ call: { call_far: input('ARG0') }, filled: { zero: input('ARG0') } });
  expect(Object.keys(connections?.filled ?? {})).toEqual(['zero']);
  for (const id of ['call', 'filled']) expect(blocks?.[id]?.mutation).toContain('far');
});

test('a call that a friend adds just as its function gets a parameter has one, too', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  a.edit(add(DEF, 'first', 'first'));
  await work.calm_down();
  // Neither holds the scripts.
  for (const friend of [a, b]) friend.is_elsewhere = true;
  const connection: JSONOpList = ['theatre', 'scenes', SCENE, 'block_data_json', 'connections', 'first'];
  a.edit(add(CALL_NORETURN, 'call', 'first'));
  b.edit(
    add_parameter('first'),
    [...in_scene('parameter'), { i: { ...record_defaults.block(), id: 'parameter', fields: { param_name: 'far' } } }],
    [...connection, { i: { parameter: input('PARAMS0') } }],
  );
  await work.calm_down();
  const { connections } = work.document.theatre.scenes[SCENE]?.block_data_json ?? {};
  expect(connections?.call).toMatchObject({ call_far: { input_name: 'ARG0' } });
});

test('a parameter that is removed stays away from the calls, which may lose it first, while a friend edits', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  const in_sprite = (part: string, id: string): JSONOpList => [
    'theatre',
    'actors',
    MASCOT,
    'block_data_json',
    part,
    id,
  ];
  const links: JSONOpList = ['theatre', 'scenes', SCENE, 'block_data_json', 'connections', 'first'];
  const call = block(CALL_NORETURN, 'call', 'first') as object;
  const mutation = '<mutation name="first"><procedures_2_parameter_shadow name="far" value="0"/></mutation>';
  a.edit(
    add(DEF, 'first', 'first'),
    [...in_scene('parameter'), { i: { ...record_defaults.block(), id: 'parameter', fields: { param_name: 'far' } } }],
    [...links, { i: { parameter: input('PARAMS0') } }],
  );
  await work.calm_down();
  a.edit(
    [...in_sprite('blocks', 'call'), { i: { ...call, mutation } }],
    [...in_sprite('blocks', 'zero'), { i: { ...record_defaults.block(), id: 'zero', is_shadow: true } }],
    [...in_sprite('connections', 'call'), { i: { zero: input('ARG0') } }],
  );
  await work.calm_down();
  // Who has just worked on the sprite sends its scripts first.
  a.edit([...in_sprite('blocks', 'new'), { i: { ...record_defaults.block(), id: 'new' } }]);
  a.edit([...in_scene('parameter'), { r: true }], [...links, 'parameter', { r: true }]);
  a.is_elsewhere = true;
  a.edit(
    [...in_sprite('blocks', 'call'), 'mutation', { r: true, i: '<mutation name="first"></mutation>' }],
    [...in_sprite('blocks', 'zero'), { r: true }],
    [...in_sprite('connections', 'call'), 'zero', { r: true }],
  );
  for (const id of ['b1', 'b2', 'b3', 'b4', 'b5', 'b6']) {
    b.edit([...in_scene(id), { i: { ...record_defaults.block(), id } }]);
    await work.next();
  }
  await work.calm_down();
  expect(work.document.theatre.actors[MASCOT]?.block_data_json.connections.call).toEqual({});
});

test('a function that two give a parameter at one moment, one of them from elsewhere, has one of these', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  const links: JSONOpList = ['theatre', 'scenes', SCENE, 'block_data_json', 'connections', 'first'];
  const give = (id: string): JSONOpList[] => [
    [...in_scene(id), { i: { ...record_defaults.block(), id, parent_id: 'first', fields: { param_name: id } } }],
    [...links, id, { i: input('PARAMS0') }],
  ];
  b.is_elsewhere = true;
  b.edit(add(DEF, 'first', 'first'), [...links, { i: {} }]);
  await work.calm_down();
  b.edit(...give('theirs'));
  a.edit(...give('mine'));
  await work.calm_down();
  expect(Object.keys(work.document.theatre.scenes[SCENE]?.block_data_json.connections.first ?? {})).toHaveLength(1);
});

test('a call keeps its number when its function is deleted just as a friend gives it another parameter', async () => {
  const work = new OneProcess(project);
  const [a, b] = [new Friend(work), new Friend(work)];
  for (const friend of [a, b]) friend.join();
  await work.calm_down();
  // The function has taken the call over from a deleted one.
  const mutation = '<mutation name="jump" id="gone" function="gone" was="jump high" spare="high 7#number"/>';
  const links: JSONOpList = ['theatre', 'scenes', SCENE, 'block_data_json', 'connections'];
  a.edit(
    [...in_scene('heir'), { i: block(DEF, 'heir', 'jump', '<mutation for="gone"/>') }],
    [...in_scene('call'), { i: block(CALL_NORETURN, 'call', 'jump', mutation) }],
    [...links, 'heir', { i: {} }],
    [...links, 'call', { i: {} }],
  );
  await work.calm_down();
  /** With what follows for the call, as the page writes it. */
  function edit_function(friend: Friend, ...ops: JSONOpList[]) {
    const edited = apply_ops(friend.document, ops);
    const functions = functions_in(scripts_in(edited));
    const followed = map_scripts(edited, (scripts) => with_functions(scripts, functions));
    friend.edit(...changes_between(friend.document, followed));
  }
  // Neither holds the scripts.
  for (const friend of [a, b]) friend.is_elsewhere = true;
  edit_function(a, [...in_scene('heir'), { r: true }], [...links, 'heir', { r: true }]);
  edit_function(
    b,
    [...in_scene('parameter'), { i: { ...record_defaults.block(), id: 'parameter', fields: { param_name: 'far' } } }],
    [...links, 'heir', 'parameter', { i: input('PARAMS0') }],
  );
  await work.calm_down();
  expect(calls_in(work.document)).toMatchObject([{ id: 'call', arguments: [['high', '7']] }]);
});
