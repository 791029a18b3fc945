// @vitest-environment page
import axios from 'axios';
import { expect, test, vi } from 'vitest';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, text } from '#vorn/testing';
import { fenn_domain_functions } from './fenn_functions.ts';

vi.mock('#runtime/functions/messages.ts');
vi.useFakeTimers();

function_groups.add({ fenn: fenn_domain_functions });
const theatre = open_theatre();
theatre.add_actor('cat');
const post = vi.spyOn(axios, 'post');
const banner = theatre.stage.components.get_fenn_loader();
const show_banner = vi.spyOn(banner, 'show').mockImplementation(() => {});

function begin() {
  theatre.manager.stop();
  show_banner.mockClear();
  // As after a block was put into the first input.
  const call = block('fenn_block_get', { NAME: 'draw', VAR1: text('a'), VAR0: 7 });
  theatre.begin([entity('cat', [start, note(call)])]);
  theatre.pass_frames(2);
}

async function outcome(after = 0) {
  await vi.advanceTimersByTimeAsync(after);
  theatre.pass_frames(2);
  return theatre.error_id() ?? theatre.noted();
}

test.each([
  [{ errno: 0, result: 'done' }, ['done']],
  [{ errno: 0 }, [Number.NaN]],
  [{ errno: 7 }, ['{"errno":7}']],
  [{ errno: 2 }, 'fenn_param_not_match'],
  [undefined, 'fenn_not_running'],
])('the answer %j gives %j, without a banner', async (data, expected) => {
  post.mockImplementation(async () => (data ? { data } : Promise.reject(new Error('refused'))));
  begin();
  expect(await outcome(5000)).toEqual(expected);
  expect(post.mock.lastCall?.[1]).toEqual({ action: 'execFunc', param: 'draw', pyParams: [7, 'a'] });
  expect(show_banner).not.toHaveBeenCalled();
});

test('a slow call shows the banner, and its late failure does not stop the next run', async () => {
  const answers: ((answer: object) => void)[] = [];
  post.mockImplementation(() => new Promise((resolve) => answers.push(resolve)));
  begin();
  expect(await outcome(3000)).toEqual([]);
  expect(show_banner).toHaveBeenCalledOnce();
  begin();
  answers[0]?.({ data: { errno: 4 } });
  expect(await outcome()).toEqual([]);
  answers[1]?.({ data: { errno: 0, result: 1 } });
  expect(await outcome()).toEqual([1]);
});
