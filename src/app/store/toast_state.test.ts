import { expect, test } from 'vitest';
import type { Action } from './actions.ts';
import { hide_toast, remove_toast, show_toast, toast_state, update_toast } from './toast_state.ts';

const shown = (...actions: Action[]) =>
  actions.reduce(toast_state, { toasts: [] }).toasts.map(({ id, content, closed }) => [id, content, closed ?? false]);

const saved = show_toast({ id: 'a', content: 'saved' });
const lost = show_toast({ id: 'b', content: 'lost' });

test.each<[string, Action[], [string, string, boolean][]]>([
  [
    'the newest comes first',
    [saved, lost],
    [
      ['b', 'lost', false],
      ['a', 'saved', false],
    ],
  ],
  ['the same text is not shown twice', [saved, show_toast({ id: 'c', content: 'saved' })], [['a', 'saved', false]]],
  ['an id is not taken over', [saved, show_toast({ id: 'a', content: 'other' })], [['a', 'saved', false]]],
  ['a text may return once it is gone', [saved, remove_toast('a'), saved], [['a', 'saved', false]]],
  ['an update keeps what it does not name', [saved, update_toast({ id: 'a', timeout: 9 })], [['a', 'saved', false]]],
  [
    'hiding leaves time to go',
    [saved, lost, hide_toast('a')],
    [
      ['b', 'lost', false],
      ['a', 'saved', true],
    ],
  ],
  ['an unknown id changes nothing', [saved, hide_toast('x'), remove_toast('x')], [['a', 'saved', false]]],
])('%s', (_, actions, toasts) => {
  expect(shown(...actions)).toEqual(toasts);
});

test('a notice of another file is another notice', () => {
  const notice = (location: string) => show_toast({ content: 'written', content_value: { location } });
  const { toasts } = [notice('a.tpx4'), notice('b.tpx4'), notice('a.tpx4')].reduce(toast_state, { toasts: [] });
  expect(toasts.map(({ content_value }) => content_value?.location)).toEqual(['b.tpx4', 'a.tpx4']);
});

test('a notice without an id gets one', () => {
  const { toasts } = toast_state(undefined, show_toast({ content: 'saved' }));
  expect(toasts[0]?.id).toMatch(/^[\da-f-]{36}$/);
});

test('a notice that returns while it is on its way out is a new one', () => {
  const leaving = toast_state(undefined, saved);
  const returned = [hide_toast('a'), saved].reduce(toast_state, leaving);
  expect(returned.toasts).toEqual([
    { ...leaving.toasts[0], key: expect.not.stringContaining(leaving.toasts[0]?.key ?? '') },
  ]);
});
