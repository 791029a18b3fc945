// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, text } from '#vorn/testing';

vi.useFakeTimers({ toFake: ['performance'] });
const theatre = open_theatre();
theatre.add_actor('cat').set_visible(false);
const show = vi.spyOn(theatre.stage.components.get_selection_dialog(), 'show').mockImplementation(() => {});

const LONG = 'a choice whose end tells it from the next one';
const chosen = ['select_content', 'select_index'].map((type) => note(block('get_choice_or_index', { type })));

test.each([
  [0, '007'],
  [1, -1.5],
  [2, LONG],
])('choice %d is reported as %j', (index, choice) => {
  const parts = { question: text('Which?'), CHOICE0: text('007'), CHOICE1: text('-1.5'), CHOICE3: text(LONG) };
  theatre.begin([entity('cat', [start, ...chosen, block('ask_and_choose', parts), ...chosen])]);
  theatre.pass_frames(3);
  const [labels, header, choose] = show.mock.lastCall ?? [];
  expect([labels, header]).toEqual([['007', '-1.5', LONG], 'Which?']);
  expect(theatre.noted()).toEqual(['', 0]);
  choose?.(index);
  theatre.pass_frames(2);
  expect(theatre.noted()).toEqual(['', 0, choice, index + 1]);
  theatre.manager.stop();
});
