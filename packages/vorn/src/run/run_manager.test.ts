import { beforeEach, expect, test, vi } from 'vitest';
import type { CompiledBlock } from '../compile/compiled_entity.ts';
import { ResponderType } from '../registration.ts';
import {
  block,
  call,
  define,
  entity,
  forever,
  get,
  give_back,
  param,
  repeat,
  result_of,
  say,
  set,
  type TestBlock,
} from '../testing/blocks.ts';
import { compile, create_runtime, load, pass_frames, type Runtime, register, run } from '../testing/program.ts';
import type { VariableSpec } from './runtime_records.ts';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
});

const start = block('start_on_click');

function record_events({ events }: Runtime) {
  const heard: string[] = [];
  for (const [name, event] of Object.entries(events.runtime_manager)) {
    event.immediate.sub(() => heard.push(name));
  }
  events.runtime_data.variable_update.merged.sub(() => heard.push('variables'));
  events.error.runtime.immediate.sub(() => heard.push('error'));
  return heard;
}

test.each<[string, TestBlock, string[]]>([
  ['stop', block('terminate'), ['start', 'before_update', 'stop']],
  ['restart', block('restart'), ['start', 'before_update', 'restart']],
  ['error', block('broken'), ['start', 'before_update', 'error', 'stop']],
])('a %s in the middle of a frame ends it at once', (_, ending, expected) => {
  const runtime = create_runtime();
  register(runtime.vorn, {
    broken: () => {
      throw new Error('broken');
    },
  });
  const heard = record_events(runtime);
  // Run control answers every end with a stop of its own.
  for (const event of ['stop', 'restart'] as const) {
    runtime.events.runtime_manager[event].immediate.sub(() => runtime.manager.stop());
  }
  const scripts = [
    [start, set('n', 1), ending, say('after')],
    [start, forever(say('other'))],
  ];
  const specs: VariableSpec[] = [{ type: 'any', id: 'n', value: 0, scope: 0 }];
  expect(run(runtime, [entity('cat', ...scripts)], specs, 3)).toEqual([]);
  expect(heard).toEqual(expected);
  expect(runtime.data.is_running()).toBe(false);
  expect(run(runtime, [entity('cat', [start, say('next run')])], specs, 1)).toEqual([[1, 'cat', 'next run']]);
});

test('the first update may come from the start event, and a program without threads goes on', () => {
  const runtime = create_runtime();
  const heard = record_events(runtime);
  runtime.events.runtime_manager.start.immediate.sub(() => runtime.manager.update());
  expect(run(runtime, [entity('cat', [start, say('hello')])], [], 0)).toEqual([[1, 'cat', 'hello']]);
  expect(heard).toEqual(['start', 'before_update', 'after_update', 'idle']);
  expect(runtime.data.is_running()).toBe(true);
});

test('monitors get each changed value once a frame, lists by reference', () => {
  const runtime = create_runtime();
  const specs: VariableSpec[] = [
    { type: 'any', id: 'n', value: 0, scope: 0 },
    { type: 'any', id: 'cloud list', value: [1], scope: 0 },
    { type: 'list', id: 'own list', value: [], scope: 1, entity_id: 'cat' },
  ];
  const { events, manager, data } = runtime;
  const heard: unknown[] = [];
  const { variable_update, list_update, entity_list_update } = events.runtime_data;
  for (const event of [variable_update, list_update, entity_list_update]) event.merged.sub((map) => heard.push(...map));
  load(runtime, [entity('cat', [start, set('n', 1), set('n', 2)])], specs);
  manager.run();
  const cloud_list = manager.lists_get('cloud list') ?? [];
  const own_list = manager.lists_get('own list', '', 'cat') ?? [];
  cloud_list.push(2);
  data.report_list_updated('cloud list', cloud_list);
  data.report_entity_list_updated('own list', own_list, 'cat');
  pass_frames(runtime, 2);
  expect(heard).toEqual([
    ['n', 2],
    ['cloud list', [1, 2]],
    ['cat', new Map([['own list', []]])],
  ]);
  expect((heard[1] as unknown[])[1]).toBe(cloud_list);
});

test('variables of unknown ids', () => {
  const runtime = create_runtime();
  expect(run(runtime, [entity('cat', [start, set('?', 1), say(get('?'))])], [], 1)).toEqual([[1, 'cat', 0]]);
  const { manager } = runtime;
  expect([manager.get_variable('?'), manager.lists_get(''), manager.is_entity_variable('?')]).toEqual([
    undefined,
    undefined,
    false,
  ]);
  expect(() => manager.set_variable('?', 1, '', '')).not.toThrow();
});

test.each<[string, string, TestBlock[], unknown[], unknown[]]>([
  ['a hat runs without its event', 'top', [block('on_running_group_activated', {}, 'top'), say('hat')], ['hat'], []],
  ['a loose stack runs', 'top', [say('a', 'top'), say('b')], ['a', 'b'], []],
  [
    'a reporter gives its value',
    'top',
    [block('text_split', { TEXT_TO_SPLIT: '1,2', SPLIT_TEXT: ',' }, 'top')],
    [],
    [['1', '2']],
  ],
  ['a reporter of a function gives its value', 'top', [block('math_of_cat', {}, 'top')], [], [7]],
  ["a procedure runs with its shadows' values", 'define jump', [define('jump', ['high'], say(param('high')))], [0], []],
])('a click on a stack: %s', (_, clicked, script, expected_said, expected_results) => {
  const runtime = create_runtime({ user_debug_mode: true });
  register(runtime.vorn, { math_of_cat: () => 7 });
  const results: unknown[] = [];
  runtime.events.runtime_data.block_run_result.immediate.sub(({ block_id, result }) => {
    expect(block_id).toBe(clicked);
    expect(!Array.isArray(result) || 'list_id' in result).toBe(true);
    results.push(result);
  });
  const cat = entity('cat', script, [start, say('not clicked')], [define('helper', [])]);
  load(runtime, [cat], [], { [clicked]: true, 'define helper': true });
  runtime.manager.run();
  pass_frames(runtime, 3);
  expect(runtime.said.map(([, , value]) => value)).toEqual(expected_said);
  expect(results).toEqual(expected_results);
  expect(runtime.data.is_running()).toBe(true);
});

const at = (type: string, parts = {}) => block(type, parts, 'culprit');
const define_and = (...body: TestBlock[]) => [define('f', ['x'], ...body)];

test.each<[string, TestBlock[][], string, number, string[]]>([
  ['a block without function', [[start, at('unknown', { toString: 1 })]], 'VORN.SYSTEM', 1, ['culprit']],
  ['an empty input', [[start, at('repeat_n_times')]], 'VORN.SYSTEM', 5, ['culprit']],
  ['a failing function', [[start, at('broken')]], 'VORN.SYSTEM', 11, ['culprit']],
  ['a rejected promise', [[start, at('rejects')]], 'VORN.SYSTEM', 11, ['culprit']],
  [
    'a list to split',
    [[start, say(at('text_split', { TEXT_TO_SPLIT: block('list'), SPLIT_TEXT: 1 }))]],
    'VORN.SYSTEM',
    11,
    ['culprit'],
  ],
  [
    'a text that grows too long',
    [[start, say('x'), say(at('text_join', { ADD0: block('long'), ADD1: block('long'), ADD2: 1 }))]],
    'VORN.SYSTEM',
    0,
    ['culprit'],
  ],
  ['an error for the user', [[start, at('unplugged')]], 'VORN.CLIENT', 0, ['culprit']],
  ['an unknown option', [[start, say(at('math_single', { OP: 'constructor', NUM: 1 }))]], 'VORN.USER', 6, ['culprit']],
  ['a bad expression', [[start, say(at('calculate', { input: 'x' }))]], 'VORN.USER', 7, ['culprit']],
  ['a tell to nobody', [[start, at('tell', { sprite: '?' })]], 'VORN.USER', 11, ['culprit']],
  [
    'a variable of another actor',
    [[start, at('variables_set', { VAR: 'of dog', VALUE: 1 })]],
    'VORN.USER',
    12,
    ['culprit'],
  ],
  [
    'a call of no procedure',
    [[start, at('procedures_2_callnoreturn', { NAME: 'nothing' })]],
    'VORN.USER',
    15,
    ['culprit'],
  ],
  [
    'a missing argument, shown at the call',
    [
      [start, at('procedures_2_callnoreturn', { NAME: 'f' })],
      define_and(say(block('procedures_2_parameter', { param_name: 'x' }, 'param'))),
    ],
    'VORN.USER',
    14,
    ['culprit', 'param'],
  ],
  [
    'a result that never came',
    [[start, say(at('procedures_2_callreturn', { NAME: 'f', ARG0: 1 }))], define_and(say('no return'))],
    'VORN.USER',
    17,
    ['culprit'],
  ],
  [
    'an error two calls deep',
    [[start, call('f', 1)], define_and(say(result_of('g'))), [define('g', [], at('broken'))]],
    'VORN.SYSTEM',
    11,
    ['cat procedures_2_callnoreturn 1', 'cat procedures_2_callreturn 3', 'culprit'],
  ],
])('%s stops the program at its block', async (_, scripts, category, number, chain) => {
  const runtime = create_runtime();
  const { vorn, reports } = runtime;
  const unplugged = vorn.create_domain_function_error({ namespace: '', id: 'unplugged', hardware: 'robot' });
  register(vorn, {
    list: () => [1],
    long: () => 'x'.repeat(2 ** 28),
    broken: () => {
      throw new Error('broken');
    },
    rejects: () => Promise.reject(new Error('rejected')),
    unplugged: () => Promise.reject(unplugged),
  });
  const specs: VariableSpec[] = [{ type: 'list', id: 'of dog', value: [], scope: 1, entity_id: 'dog' }];
  load(runtime, [entity('cat', ...scripts)], specs);
  runtime.manager.run();
  pass_frames(runtime, 1);
  await new Promise(setImmediate);
  expect(reports).toHaveLength(1);
  const { error, error_stack = [] } = reports[0] as (typeof reports)[number];
  expect([error.category.unique_code, error.error.unique_number]).toEqual([category, number]);
  expect(error.annotation.block_id).toBe(chain.at(-1));
  expect(error_stack.map(({ block_id }) => block_id).map((id) => id.replace(/\d+$/, ''))).toEqual(
    chain.map((id) => id.replace(/\d+$/, '')),
  );
  if (category === 'VORN.CLIENT')
    expect(error.annotation.client_annotation).toEqual({ id: 'unplugged', hardware: 'robot' });
  if (number === 12) expect(error.annotation.entity_variable_spec).toEqual({ type: 'list' });
  expect(runtime.data.is_running()).toBe(false);
});

test('blocks that make no sense in a clicked stack say so when they are reached', () => {
  const numbers = [
    block('break', {}, 'top'),
    say(param('x'), 'top'),
    { ...give_back(1), id: 'top' },
    block('restart', {}, 'top'),
  ].map((top) => {
    const runtime = create_runtime({ user_debug_mode: true });
    const scripts = [entity('cat', [top])];
    expect(runtime.vorn.lint(compile(runtime, scripts, { top: true }), []).errors).toEqual([]);
    load(runtime, scripts, [], { top: true });
    runtime.manager.run();
    pass_frames(runtime, 1);
    return runtime.reports[0]?.error.error.unique_number;
  });
  expect(numbers).toEqual([8, 2, 3, 13]);
});

test('a hat whose trigger fails stops the program with an error at the hat', () => {
  const runtime = create_runtime();
  const registry = runtime.vorn.get_registry();
  registry.register_action_type({ namespace: '', id: 'tap' });
  const trigger_function = () => {
    throw new Error('broken');
  };
  const to_action = { namespace: '', id: 'tap' } as const;
  const respond = { to_action, type: ResponderType.Dynamic, async: false, entity_specific: false, trigger_function };
  registry.register({ namespace: '', id: 'on_tap', respond });
  expect(run(runtime, [entity('cat', [block('on_tap', {}, 'hat'), say('x')])], [], 2)).toEqual([]);
  expect(runtime.reports.map(({ error }) => error.annotation.block_id)).toEqual(['hat']);
  expect(runtime.data.is_running()).toBe(false);
});

test('a page whose policy forbids to translate scripts gets an error, not an exception', () => {
  const runtime = create_runtime();
  vi.stubGlobal('Function', function forbidden() {
    throw new EvalError('forbidden');
  });
  try {
    expect(run(runtime, [entity('cat', [start, say('x')])], [], 2)).toEqual([]);
  } finally {
    vi.unstubAllGlobals();
  }
  expect(runtime.reports[0]?.error).toMatchObject({
    category: { unique_code: 'VORN.COMPILER.SYSTEM' },
    error: { unique_number: 5 },
  });
});

test("a clone's error names the clone, a shared procedure's error its owner", () => {
  const runtime = create_runtime();
  register(runtime.vorn, { broken: () => Promise.reject() });
  load(runtime, [
    entity('cat', [block('start_as_a_mirror', { DO: [call('f')] })]),
    entity('dog', [define('f', [], block('unknown'))]),
  ]);
  runtime.manager.run();
  const clone_id = runtime.manager.clone_entity('cat', true);
  pass_frames(runtime, 1);
  expect(runtime.reports[0]?.error_stack?.map(({ source_entity_id }) => source_entity_id)).toEqual([clone_id, 'dog']);
});

test('a program runs from its published form, in which numbers are texts', () => {
  const runtime = create_runtime();
  const { vorn, manager } = runtime;
  const scripts = [
    [start, repeat(2, say(get('speed'))), call('jump', 7)],
    [define('jump', ['high'], say(param('high')))],
  ];
  const { ast_for_each } = vorn.get_util().block;
  const published = compile(runtime, [entity('cat', ...scripts)]).map(
    vorn.get_util().misc.ce_without_cyclical_references,
  );
  ast_for_each(Object.values(published[0]?.compiled_block_map ?? {})[0] as CompiledBlock, ({ params }) => {
    if (params.NUM !== undefined) params.NUM = String(params.NUM);
  });
  manager.clear();
  manager.set_variable_specs([{ type: 'any', id: 'speed', value: 10, scope: 0 }]);
  manager.load(JSON.parse(JSON.stringify(published)));
  manager.create_singleton_entity_instances();
  manager.run();
  pass_frames(runtime, 4);
  expect(runtime.said).toEqual([
    [1, 'cat', 10],
    [2, 'cat', 10],
    [3, 'cat', 7],
  ]);
});

test('nothing of a project becomes program text', () => {
  const code = 'globalThis.hacked=1';
  const hostile = `\`\${${code}}\`'"\\\n\u2028*/};${code};//`;
  const runtime = create_runtime();
  register(runtime.vorn, { [hostile]: (args) => JSON.stringify(args) });
  const scripts = [
    [start, set(hostile, say(hostile, hostile)), say(block(hostile, { [hostile]: hostile, __proto__: 1 }))],
    [start, repeat(1, call(hostile, 1))],
    [define(hostile, [hostile], say(param(hostile)))],
  ];
  const said = run(runtime, [entity(hostile, ...scripts)], [{ type: hostile, id: hostile, value: 0, scope: 0 }], 2);
  expect(said).toEqual([
    [1, hostile, hostile],
    [1, hostile, JSON.stringify({ [hostile]: hostile })],
    [1, hostile, 1],
  ]);
  expect(runtime.reports).toEqual([]);
  expect('hacked' in globalThis).toBe(false);
});
