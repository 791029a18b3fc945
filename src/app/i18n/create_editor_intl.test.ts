import { expect, test } from 'vitest';
import { create_editor_intl } from './create_editor_intl.ts';

const intl = create_editor_intl({
  intl_lang_name: 'zh-Hant',
  tavlon_language: {
    hello: 'hello {name}',
    day: '{day, plural, =2 {前天} =1 {昨天}}',
    hour: '{hour, plural, =0 {} other {{hour} 小时}}',
    sign: 'a < b and <b>c</b>',
    blank: ' ',
    empty: '',
  },
  blockly_language: {},
});

test.each([
  ['hello', { name: 'Ann', other: 1 }, 'hello Ann'],
  ['hello', {}, 'hello'],
  ['day', { day: 1 }, '昨天'],
  ['hour', { hour: 3 }, '3 小时'],
  ['sign', undefined, 'a < b and <b>c</b>'],
  ['blank', undefined, ' '],
  ['empty', undefined, ''],
  ['area/unknown', undefined, 'area/unknown'],
])('%s with %o reads "%s"', (id, values, text) => {
  expect(intl.formatMessage({ id }, values)).toBe(text);
});
