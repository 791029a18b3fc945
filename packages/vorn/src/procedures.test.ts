import { beforeEach, expect, test, vi } from 'vitest';
import type { PartialConfiguration } from './config.ts';
import { quick_function } from './registration.ts';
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
  warp,
} from './testing/blocks.ts';
import { create_runtime, register, run } from './testing/program.ts';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
});

const plus = (A: TestBlock | number, B: TestBlock | number) => block('plus', { A, B });
const is_less = (A: TestBlock, B: number) => block('logic_compare', { A, B, OP: 'LT' });

function run_with(scripts: TestBlock[][], { frames = 12, configuration = {} as PartialConfiguration } = {}) {
  const runtime = create_runtime(configuration);
  register(runtime.vorn, { plus: quick_function(['A', 'B'], (a: number, b: number) => a + b) });
  const specs = [
    { type: 'any', id: 'n', value: 0, scope: 0 },
    { type: 'any', id: 'own', value: 'of cat', scope: 1, entity_id: 'cat' },
  ] as const;
  const said = run(runtime, [entity('cat', ...scripts), entity('dog')], [...specs], frames);
  return { said: said.map(([frame, , value]) => `${frame}: ${value}`), reports: runtime.reports };
}

const fibonacci = define(
  'fib',
  ['n'],
  block('controls_if', { IF0: is_less(param('n'), 2), DO0: [give_back(param('n'))] }),
  give_back(plus(result_of('fib', plus(param('n'), -1)), result_of('fib', plus(param('n'), -2)))),
);
const start = block('start_on_click');

test.each<[string, TestBlock[][], string[]]>([
  ['results stand inside expressions', [[start, say(result_of('fib', 12))], [fibonacci]], ['1: 144']],
  [
    'a return leaves loops and warps, and the caller keeps its own pace',
    [[start, call('leave'), repeat(2, say('x'))], [define('leave', [], warp(forever(give_back(1))))]],
    ['1: x', '2: x'],
  ],
  [
    'a called procedure is as quick as its caller',
    [
      [start, warp(call('count')), say(get('n')), call('count'), say(get('n'))],
      [define('count', [], repeat(3, set('n', plus(get('n'), 1))))],
    ],
    ['1: 3', '4: 6'],
  ],
  [
    'arguments belong to the innermost call',
    [
      [start, call('outer', 1)],
      [define('outer', ['x'], call('inner', 2), say(param('x')))],
      [define('inner', ['x'], say(param('x')))],
    ],
    ['1: 2', '1: 1'],
  ],
  [
    "a local variable is the running actor's own",
    [[start, call('tell it')], [define('tell it', [], say(get('own')))]],
    ['1: of cat'],
  ],
])('%s', (_, scripts, expected) => {
  expect(run_with(scripts)).toEqual({ said: expected, reports: [] });
});

const countdown = define(
  'down',
  ['n'],
  block('controls_if', { IF0: is_less(param('n'), 2), DO0: [give_back(0)] }),
  give_back(result_of('down', plus(param('n'), -1))),
);

test('calls may be 10000 deep, and no deeper', () => {
  expect(run_with([[start, say(result_of('down', 10_000))], [countdown]]).said).toEqual(['1: 0']);
  const { reports } = run_with([[start, say(result_of('down', 10_001))], [countdown]]);
  expect(reports[0]?.error.error.unique_number).toBe(16);
  expect(reports[0]?.error_stack).toHaveLength(10_001);
});

test('endless recursion yields instead of hanging', () => {
  const configuration = { max_procedure_calls_per_interpreter_step: 100, max_call_stack_size: 250 };
  const scripts = [[start, call('again')], [define('again', [], set('n', plus(get('n'), 1)), call('again'))]];
  const { reports } = run_with([...scripts, [start, forever(say(get('n')))]], { frames: 2, configuration });
  expect(reports).toEqual([]);
  expect(run_with(scripts, { frames: 3, configuration }).reports).toHaveLength(1);
});
