import { expect, test } from 'vitest';
import { en_US } from '#locales/en_US.ts';
import { zh_CN } from '#locales/zh_CN.ts';
import { take_name, time_label } from './take_texts.ts';

const text_in = (language: string) => (id: string) => (language === 'en' ? en_US : zh_CN).tavlon[id] ?? id;

test.each([
  [5, true, 'en', '00:05'],
  [49, true, 'en', '00:49'],
  [52, true, 'en', '8 seconds left'],
  [59, true, 'en', '1 second left'],
  [52, true, 'zh', '还可以说8秒'],
  [60, false, 'en', '00:60'],
])('second %d (recording: %s) reads in %s as %s', (seconds, is_recording, language, label) => {
  expect(time_label(seconds, is_recording, language, text_in(language))).toBe(label);
});

test('a take is named after the time at which it ends', () => {
  expect(take_name(new Date(2025, 0, 1, 9, 5), text_in('en'))).toBe('Record0905');
});
