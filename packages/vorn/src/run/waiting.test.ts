import { beforeEach, expect, test, vi } from 'vitest';
import { block, define, entity, forever, param, repeat, say, type TestBlock } from '../testing/blocks.ts';
import { create_runtime, FRAME_MS, load, pass_frames, type Runtime, register } from '../testing/program.ts';
import type { RuntimeTask, ThreadLock } from './runtime_records.ts';

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
});

/** Runs a script of `work`, which may hold it, and then says "end". */
function begin(runtime: Runtime, work: (interpreter_id: string) => unknown, ...after: TestBlock[]) {
  register(runtime.vorn, { work: (_args, interpreter_id) => work(interpreter_id) });
  load(runtime, [entity('cat', [block('start_on_click'), block('work'), ...after, say('end')])]);
  runtime.manager.run();
}

const end_frame = ({ said }: Runtime) => said.find(([, , value]) => value === 'end')?.[0];

test('a script goes on in the frame after its last lock was released', () => {
  const runtime = create_runtime();
  const locks: ThreadLock[] = [];
  // The lock names whom the script acts on, which is not the script's own actor.
  begin(runtime, (id) => void locks.push(...[1, 2].map(() => runtime.manager.get_thread_lock('dog', id))));
  pass_frames(runtime, 2);
  locks[0]?.stop();
  locks[0]?.stop();
  pass_frames(runtime, 2);
  expect(runtime.said).toEqual([]);
  locks[1]?.stop();
  expect(runtime.said).toEqual([]);
  pass_frames(runtime, 1);
  expect(end_frame(runtime)).toBe(5);
});

test.each<[string, Partial<RuntimeTask>, string[], number | undefined]>([
  ['of 40 ms', { lifetime: 40 }, ['start', 'tick 16 0.4', 'tick 16 0.8', 'tick 16 1', 'end'], 4],
  ['of no time', { lifetime: 0 }, ['start', 'end'], 2],
  ['of no number', { lifetime: Number.NaN }, ['start', 'end'], 2],
  ['that does not block', { lifetime: 10, blocking: false }, ['start', 'tick 16 1', 'end'], 1],
  ['without a lifetime', {}, ['start', 'tick 16 0', 'tick 16 0', 'tick 16 0'], undefined],
])('a task %s', (_, task, expected_calls, expected_end) => {
  const runtime = create_runtime();
  const calls: string[] = [];
  begin(
    runtime,
    (interpreter_id) =>
      void runtime.manager.add_task({
        entity_id: 'cat',
        interpreter_id,
        blocking: true,
        on_start: () => calls.push('start'),
        on_tick: (elapsed, progress) => calls.push(`tick ${elapsed} ${progress}`),
        on_end: () => calls.push('end'),
        ...task,
      }),
  );
  pass_frames(runtime, 4);
  expect(calls).toEqual(expected_calls);
  expect(end_frame(runtime)).toBe(expected_end);
});

test('a task can be ended by its handle, also from its own tick', () => {
  const runtime = create_runtime();
  let ticks = 0;
  begin(runtime, (interpreter_id) => {
    const on_tick = () => void (++ticks === 2 && handle.stop());
    const handle = runtime.manager.add_task({ entity_id: 'cat', interpreter_id, blocking: true, on_tick });
  });
  pass_frames(runtime, 5);
  expect([ticks, end_frame(runtime)]).toEqual([2, 3]);
});

test('a promise gives a block its value', async () => {
  const runtime = create_runtime();
  let answer = (_: string) => {};
  register(runtime.vorn, { ask: () => new Promise<string>((resolve) => (answer = resolve)) });
  begin(runtime, () => undefined, say(block('text_join', { ADD0: block('ask'), ADD1: block('ask') })));
  for (const word of ['snow', 'man']) {
    pass_frames(runtime, 2);
    answer(word);
    await Promise.resolve();
  }
  pass_frames(runtime, 1);
  expect(runtime.said[0]).toEqual([5, 'cat', 'snowman']);
});

test('what an earlier run waited for does not touch the next one', async () => {
  const runtime = create_runtime();
  let answer = () => {};
  let lock: ThreadLock | undefined;
  begin(runtime, (id) => {
    lock = runtime.manager.get_thread_lock('cat', id);
    return new Promise<void>((resolve) => (answer = resolve));
  });
  pass_frames(runtime, 1);
  runtime.manager.stop();
  begin(runtime, (id) => void runtime.manager.get_thread_lock('cat', id));
  pass_frames(runtime, 1);
  lock?.stop();
  answer();
  await Promise.resolve();
  pass_frames(runtime, 3);
  expect(runtime.said).toEqual([]);
});

test('a block function can have its script run a procedure next', async () => {
  const runtime = create_runtime();
  register(runtime.vorn, {
    decide: (_args, _id, entity_id, context) => {
      context.add_user_procedure_call_to_stack('jump', entity_id, { high: 3 });
      return 'decided';
    },
    decide_later: async (_args, _id, entity_id, context) => {
      await undefined;
      context.add_user_procedure_call_to_stack('jump', entity_id, { high: 4 });
    },
  });
  const scripts = [
    [block('start_on_click'), say(block('decide')), block('decide_later'), say('end')],
    [define('jump', ['high'], repeat(1, say(param('high'))))],
  ];
  load(runtime, [entity('cat', ...scripts)]);
  runtime.manager.run();
  pass_frames(runtime, 2);
  await new Promise(setImmediate);
  pass_frames(runtime, 2);
  expect(runtime.said.map(([, , value]) => value)).toEqual([3, 'decided', 4, 'end']);
});

test('thousands of waits cost no frame more than they last', () => {
  const runtime = create_runtime();
  const wait = block('wait', { time: (2 * FRAME_MS) / 1000 });
  load(runtime, [entity('cat', [block('start_on_click'), forever(say('beat'), wait)])]);
  runtime.manager.run();
  pass_frames(runtime, 10);
  expect(runtime.said.map(([frame]) => frame)).toEqual([1, 4, 7, 10]);
});
