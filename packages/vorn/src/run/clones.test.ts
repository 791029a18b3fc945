import { beforeEach, expect, test, vi } from 'vitest';
import { block, entity, forever, get, say, set, type TestBlock } from '../testing/blocks.ts';
import { create_runtime, load, pass_frames, type Runtime, register } from '../testing/program.ts';
import type { RuntimeList, VariableSpec } from './runtime_records.ts';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
});

const OWN: VariableSpec[] = [
  { type: 'any', id: 'own', value: 'first', scope: 1, entity_id: 'cat' },
  { type: 'list', id: 'list', value: [[1], 2], scope: 1, entity_id: 'cat' },
];

function begin(runtime: Runtime, ...scripts: TestBlock[][]) {
  const { manager } = runtime;
  register(runtime.vorn, {
    mirror: (_args, _id, entity_id) => void manager.clone_entity(entity_id, true),
    dispose: (_args, _id, entity_id) => manager.destruct_entity(entity_id),
  });
  load(runtime, [entity('cat', ...scripts)], structuredClone(OWN));
  manager.run();
}

const start = block('start_on_click');

test("a clone starts its own scripts in the same frame, with copies of its source's variables", () => {
  const runtime = create_runtime();
  begin(
    runtime,
    [start, set('own', 'changed'), block('mirror'), set('own', 'later'), say('source')],
    [block('start_as_a_mirror', { DO: [say(get('own')), set('own', 'of the clone'), forever()] })],
  );
  pass_frames(runtime, 2);
  const [clone_id = ''] = runtime.data.get_sprite_clones('cat');
  expect(clone_id).toMatch(/^_clone_cat_random_\d+$/);
  expect(runtime.data.clone_id_2_original_id(clone_id)).toBe('cat');
  expect(runtime.data.clone_id_2_original_id('cat')).toBeUndefined();
  expect(runtime.said).toEqual([
    [1, 'cat', 'source'],
    [1, clone_id, 'changed'],
  ]);
  const { manager } = runtime;
  expect([manager.get_variable('own', '', 'cat'), manager.get_variable('own', '', clone_id)]).toEqual([
    'later',
    'of the clone',
  ]);
  const lists = ['cat', clone_id].map((id) => manager.lists_get('list', '', id) as RuntimeList);
  expect(lists[1]).toEqual([[1], 2]);
  expect(lists[1]?.[0]).not.toBe(lists[0]?.[0]);
  expect(manager.get_list_id(lists[1] as RuntimeList)).toBe('list');
});

test('a clone\'s start sets its values before its first "when" looks at them, also if an event has made it', () => {
  const runtime = create_runtime({ per_entity_clone_limit: 2 });
  const { manager } = runtime;
  register(runtime.vorn, {
    is_unset: (_args, _id, entity_id) => entity_id !== 'cat' && manager.get_variable('own', '', entity_id) === 'first',
  });
  const divide = [block('mirror'), set('own', 'set')];
  begin(
    runtime,
    [block('on_running_group_activated'), ...divide],
    [block('start_as_a_mirror', { DO: divide })],
    [block('when', { condition: block('is_unset'), DO: [say('unset')] })],
  );
  pass_frames(runtime, 1);
  manager.send_action({ id: 'running_group_activated', namespace: '' });
  pass_frames(runtime, 4);
  expect(runtime.data.get_sprite_clones('cat')).toHaveLength(2);
  expect(runtime.said).toEqual([]);
});

test('a clone made without its start answers events, and a removed one no more', () => {
  const runtime = create_runtime();
  let is_warm = false;
  register(runtime.vorn, { is_warm: () => is_warm });
  const disposed: string[] = [];
  runtime.events.runtime_data.entity_dispose.immediate.sub(({ entity_id }) => disposed.push(entity_id));
  begin(
    runtime,
    [start, say('start')],
    [block('start_as_a_mirror', { DO: [say('clone start')] })],
    [block('when', { condition: block('is_warm'), DO: [say('warm'), block('dispose'), say('still here')] })],
  );
  const id = runtime.manager.clone_entity('cat', false) ?? '';
  pass_frames(runtime, 1);
  is_warm = true;
  pass_frames(runtime, 2);
  expect(runtime.said).toEqual([
    [1, 'cat', 'start'],
    [2, 'cat', 'warm'],
    [2, 'cat', 'still here'],
    [2, id, 'warm'],
    [3, 'cat', 'warm'],
    [3, 'cat', 'still here'],
  ]);
  expect(disposed).toEqual([id]);
  expect(runtime.data.get_sprite_clones('cat')).toEqual([]);
});

test('monitors hear nothing of what a clone has set before it was removed', () => {
  const runtime = create_runtime();
  const heard: string[] = [];
  runtime.events.runtime_data.entity_variable_update.merged.sub((values) => heard.push(...values.keys()));
  const leave = [set('own', 'of the clone'), block('dispose')];
  begin(runtime, [start, set('own', 'changed'), block('mirror')], [block('start_as_a_mirror', { DO: leave })]);
  pass_frames(runtime, 2);
  expect(heard).toEqual(['cat']);
});

test('too many clones are not made, and that is no error', () => {
  const runtime = create_runtime({ per_entity_clone_limit: 5, entity_max_clones_per_frame: 3 });
  begin(runtime);
  const made = () => Array.from({ length: 4 }, () => runtime.manager.clone_entity('cat', false)).filter(Boolean).length;
  expect(made()).toBe(3);
  pass_frames(runtime, 1);
  expect(made()).toBe(2);
  expect(() => runtime.manager.clone_entity('nobody', false)).toThrow('clone unknown entity');
});

test('scripts run in load order, and top scripts before lower ones', () => {
  const runtime = create_runtime();
  const twice = (name: string) => [
    [start, forever(say(`${name} 1`))],
    [start, forever(say(`${name} 2`))],
  ];
  load(runtime, [entity('b', ...twice('b')), entity('a', ...twice('a'))]);
  runtime.manager.run();
  pass_frames(runtime, 1);
  expect(runtime.said.map(([, , value]) => value)).toEqual(['b 1', 'b 2', 'a 1', 'a 2']);
});
