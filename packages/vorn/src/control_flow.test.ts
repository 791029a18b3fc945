import { beforeEach, expect, test, vi } from 'vitest';
import type { PartialConfiguration } from './config.ts';
import { block, entity, forever, get, repeat, say, set, type TestBlock, text, warp } from './testing/blocks.ts';
import { create_runtime, run } from './testing/program.ts';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
});

const N = { type: 'any', id: 'n', value: 0, scope: 0 } as const;
const plus = (A: TestBlock, B: number) => block('plus', { A, B });
const count_up = set('n', plus(get('n'), 1));
const is_more = (A: TestBlock, B: number) => block('logic_compare', { A, B, OP: 'GT' });
const if_else = (IF0: boolean | TestBlock, yes: TestBlock, no: TestBlock) =>
  block('controls_if', { IF0, DO0: [yes], ELSE: [no] });

/** What one script says, as "frame: value". */
function lines(script: TestBlock[], frames = 12, configuration: PartialConfiguration = {}) {
  const runtime = create_runtime(configuration);
  runtime.vorn.get_registry().register({
    namespace: '',
    id: 'plus',
    domain_function: ({ A, B }: { A: number; B: number }) => A + B,
  });
  runtime.vorn.get_registry().register({
    namespace: '',
    id: 'take_a_second',
    domain_function: () => void vi.advanceTimersByTime(1000),
  });
  const said = run(runtime, [entity('cat', [block('start_on_click'), ...script])], [N], frames);
  expect(runtime.reports).toEqual([]);
  return said.map(([frame, , value]) => `${frame}: ${value}`);
}

test.each<[string, TestBlock[], string[]]>([
  ['a chain runs in one frame', [say('a'), say('b'), say('c')], ['1: a', '1: b', '1: c']],
  ['a loop makes one pass a frame', [repeat(3, say('x')), say('end')], ['1: x', '2: x', '3: x', '4: end']],
  ['2.4 times are 3 passes', [repeat(2.4, say('x'))], ['1: x', '2: x', '3: x']],
  [
    'no passes for nothing',
    [repeat(0, say('x')), repeat(-1, say('x')), repeat(text('?'), say('x')), say('end')],
    ['1: end'],
  ],
  ['the count is read once', [set('n', 2), repeat(get('n'), count_up), say(get('n'))], ['3: 4']],
  [
    'until is tested before each pass',
    [block('repeat_forever_until', { condition: is_more(get('n'), 1), DO: [count_up, say(get('n'))] }), say('end')],
    ['1: 1', '2: 2', '3: end'],
  ],
  [
    'break leaves the innermost loop, also from an if and a warp',
    [repeat(2, forever(warp(block('controls_if', { IF0: true, DO0: [say('in'), block('break')] }))), say('out'))],
    ['1: in', '1: out', '2: in', '2: out'],
  ],
  [
    'after a break out of a warp loops wait for frames again',
    [forever(warp(block('break'))), repeat(2, say('x'))],
    ['1: x', '2: x'],
  ],
  ['a warp shows only its result', [warp(repeat(100, count_up)), say(get('n'))], ['1: 100']],
  ['a wait holds inside a warp', [warp(say('a'), block('wait', { time: 0.03 }), say('b'))], ['1: a', '3: b']],
  ['a wait of nothing takes a frame', [say('a'), block('wait', { time: 0 }), say('b')], ['1: a', '2: b']],
  ['a true condition is not waited for', [block('wait_until', { condition: true }), say('b')], ['1: b']],
  ['the first true branch runs', [if_else(is_more(get('n'), 0), say('yes'), say('no'))], ['1: no']],
  [
    'the texts "0" and "false" are true',
    [if_else(text('0'), say('yes'), say('no')), if_else(text('false'), say('yes'), say('no'))],
    ['1: yes', '1: yes'],
  ],
  ['a disabled block is passed over', [say('a'), { ...say('b'), disabled: true }, say('c')], ['1: a', '1: c']],
  ['stop this script', [say('a'), block('stop', { scope: '1' }), say('b')], ['1: a']],
])('%s', (_, script, expected) => {
  expect(lines(script)).toEqual(expected);
});

test('a wait until goes on in the frame in which its condition holds', () => {
  const waiting = entity('cat', [
    block('start_on_click'),
    block('wait_until', { condition: is_more(get('n'), 2) }),
    say('now'),
  ]);
  const counting = entity('dog', [block('start_on_click'), repeat(5, set('n', block('next')))]);
  const runtime = create_runtime();
  let next = 0;
  runtime.vorn.get_registry().register({ namespace: '', id: 'next', domain_function: () => ++next });
  expect(run(runtime, [waiting, counting], [N])).toEqual([[4, 'cat', 'now']]);
});

test('a long loop in a warp goes on until its time is up, an endless one shows every step', () => {
  const limits = { max_warp_iterations_per_interpreter_step: 10, warp_interpreter_millisecond_time_limit: 100 };
  const counted = [warp(repeat(1000, count_up)), say(get('n'))];
  expect(lines(counted, 2, limits)).toEqual(['1: 1000']);
  // What ran before the warp takes none of its time.
  expect(lines([block('take_a_second'), ...counted], 2, limits)).toEqual(['1: 1000']);
  // Nor do the frames in which it waits.
  const waiting = [warp(block('wait', { time: 0.15 }), repeat(1000, count_up)), say(get('n'))];
  expect(lines(waiting, 20, limits)).toEqual([expect.stringMatching(/: 1000$/)]);
  const endless = [block('tell', { sprite: '__self', DO: [forever(say(get('n')))] }), warp(forever(count_up))];
  expect(lines(endless, 4, limits)).toEqual(['1: 10', '2: 20', '3: 30', '4: 40']);
  // Here no time ever passes within a frame, so a limit of 0 ms is always reached.
  const no_time = { ...limits, warp_interpreter_millisecond_time_limit: 0 };
  expect(lines([warp(repeat(25, count_up)), say(get('n'))], 5, no_time)).toEqual(['3: 25']);
});

test('a script of many thousand blocks runs in one frame', () => {
  expect(lines([...Array(20_000).fill(count_up), say(get('n'))], 1)).toEqual(['1: 20000']);
});

test('tell runs as the other actor; only a tell that waits holds the teller', () => {
  const runtime = create_runtime();
  const tell = (type: string, word: string) => block(type, { sprite: 'dog', DO: [repeat(2, say(word))] });
  const cat = entity('cat', [
    block('start_on_click'),
    tell('tell', 'woof'),
    say('told'),
    tell('sync_tell', 'wau'),
    say('done'),
  ]);
  expect(run(runtime, [cat, entity('dog')])).toEqual([
    [1, 'cat', 'told'],
    [1, 'dog', 'woof'],
    [1, 'dog', 'wau'],
    [2, 'dog', 'woof'],
    [2, 'dog', 'wau'],
    [4, 'cat', 'done'],
  ]);
});

test.each([
  ['0', []],
  ['2', ['cat stops', 'dog']],
  ['3', ['cat stops', 'cat']],
])('stop with scope "%s" leaves %j', (scope, left) => {
  const runtime = create_runtime();
  const cat = entity(
    'cat',
    [block('start_on_click'), block('stop', { scope }), forever(say('cat stops'))],
    [block('start_on_click'), forever(say('cat'))],
  );
  const said = run(runtime, [cat, entity('dog', [block('start_on_click'), forever(say('dog'))])], [], 2);
  expect(said.filter(([frame]) => frame === 2).map(([, , value]) => value)).toEqual(left);
  expect(runtime.data.is_running()).toBe(true);
});
