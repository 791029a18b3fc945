import { beforeEach, expect, test, vi } from 'vitest';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { get_intl_messages, load_language_pack, set_language_code } from '#app/i18n/i18n_core.ts';
import { last_save_text } from './last_save_text.ts';

beforeEach(() => {
  vi.useFakeTimers();
  return () => vi.useRealTimers();
});

test.each([
  ['2024-03-10 12:00:00', undefined, 'Save'],
  ['2024-03-10 12:00:00', '2024-03-10 11:59:30', 'Just Saved'],
  ['2024-03-10 12:00:00', '2024-03-10 11:58:59', 'Last save 2 minutes ago'],
  ['2024-03-10 12:10:00', '2024-03-10 10:00:00', 'Last save 2 hours 10 minutes ago'],
  ['2024-03-10 01:00:00', '2024-03-09 23:30:00', 'Last save 1 hour 29 minutes ago'],
  ['2024-03-10 12:00:00', '2024-03-09 10:05:00', 'Last save yesterday 10:05'],
  ['2024-03-10 12:00:00', '2024-03-08 00:07:00', 'Last save The day before yesterday 00:07'],
  ['2024-03-10 12:00:00', '2024-03-07 23:59:00', 'Last save 2024-3-7'],
])('at %s a save of %s reads "%s"', async (now, saved, text) => {
  set_language_code('en');
  await load_language_pack();
  vi.setSystemTime(new Date(now));
  const [id, values] = last_save_text(saved ? new Date(saved).getTime() : 0);
  const shown = create_editor_intl(get_intl_messages()).formatMessage({ id }, values);
  expect(shown.replace(/\s+/g, ' ')).toBe(text);
});
