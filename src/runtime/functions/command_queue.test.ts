import { expect, test, vi } from 'vitest';
import { RuntimeCommandQueue } from './command_queue.ts';

/** A queue, the end of a run, and dialogs that the test answers. */
function open_queue() {
  const ends: (() => void)[] = [];
  const event = { immediate: { sub: (handler: () => void) => void ends.push(handler) } };
  const queue = new RuntimeCommandQueue({ runtime_manager: { stop: event, restart: event } } as never);
  const answers: Record<string, () => void> = {};
  const released = vi.fn();
  const ask = (name: string) =>
    queue.store({
      execute: (done) => {
        answers[name] = done;
      },
      cancel() {},
      lock: { stop: () => released(name), on_abandoned() {} },
    });
  return { ask, answers, released, end_run: () => ends[0]?.() };
}

test('the second dialog opens with the answer to the first, before its script goes on', () => {
  const { ask, answers, released } = open_queue();
  ask('first');
  ask('second');
  expect(Object.keys(answers)).toEqual(['first']);
  released.mockImplementationOnce(() => expect(Object.keys(answers)).toEqual(['first', 'second']));
  answers.first?.();
  expect(released.mock.calls).toEqual([['first']]);
});

test('an answer from a run that is over does nothing, and no dialog of it opens any more', () => {
  const { ask, answers, released, end_run } = open_queue();
  ask('old');
  ask('old and waiting');
  end_run();
  ask('new');
  ask('next');
  answers.old?.();
  expect(Object.keys(answers)).toEqual(['old', 'new']);
  expect(released).not.toHaveBeenCalled();
});
