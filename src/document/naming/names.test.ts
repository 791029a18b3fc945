import { createIntl } from 'react-intl';
import { beforeAll, describe, expect, test } from 'vitest';
import { set_intl } from '#app/i18n/intl.ts';
import { unique_dash_name } from './dash_unique_names.ts';
import { check_name, increment_name_number, truncate_name, truncate_text } from './name_rules.ts';
import { unique_numbered_name, unique_numbered_name_capped } from './unique_names.ts';

beforeAll(() => set_intl(createIntl({ locale: 'en', messages: { 'name_error/default_name': 'unnamed' } })));

test.each([
  ['猫#1', '猫1', 'name_error/name_info', 'notice'],
  ['##', 'Game', 'name_error/char_error', 'error'],
  ['# #', 'Game', 'name_error/char_error', 'error'],
  [' ', 'Game', 'name_error/empty_error', 'error'],
  [' a.b (2) ', 'a.b (2)', undefined, 'error'],
  ['🍎 my apple', 'my apple', 'name_error/name_info', 'notice'],
  ["L'e\u0301te\u0301 œuf", 'Lété œuf', 'name_error/name_info', 'notice'],
  ['a😀b', 'ab', 'name_error/name_info', 'notice'],
  ['Ａ１　ｂ（２）', 'A1 b（2）', undefined, 'error'],
])('the typed name %j is kept as %j', (typed, name, notice_content, type) => {
  expect(check_name(typed, 'Game')).toEqual({ name, notice_content, type });
});

test('a name without a default falls back to the text of the language', () => {
  expect(check_name('  ', '')).toMatchObject({ name: 'unnamed', notice_content: 'name_error/empty_error' });
});

describe('a taken name gets a number', () => {
  const named = (...names: string[]) => names.map((name) => ({ name }));
  const long = 'abcdefghijklmnopqr';

  test.each([
    ['a', [], 'a'],
    ['a', ['a', 'a(1)'], 'a(2)'],
    ['a(9)', ['a(9)'], 'a(10)'],
    ['x（1）', ['x（1）'], 'x（1）(1)'],
    ['a(99999999999999999999)', ['a(99999999999999999999)'], 'a(100000000000000000000)'],
  ])('%s among %j becomes %s', (name, taken, unique) => {
    expect(unique_numbered_name(named(...taken), name)).toBe(unique);
  });

  test('which is left out where it would make the name too long', () => {
    expect(unique_numbered_name_capped(named(long), long)).toBe(long);
    expect(unique_numbered_name_capped(named('a'), 'a')).toBe('a(1)');
  });

  test('or a number after a hyphen', () => {
    expect(unique_dash_name('s', ['s', 's-1'])).toBe('s-2');
    expect(() => unique_dash_name('')).toThrow('illegal');
  });
});

test.each([
  ['abc', '', 'abc1'],
  ['abc9', '', 'abc10'],
  ['a', '-', 'a-1'],
  ['a-1', '-', 'a-2'],
  ['a-b', '-', 'a-b-1'],
  ['a1', '-', 'a1-1'],
])('%s counts on with the separator %j as %s', (name, separator, next) => {
  expect(increment_name_number(name, separator)).toBe(next);
});

test('a shortened text has at most the given length', () => {
  expect(truncate_text('abcdef', 4)).toBe('abc…');
  expect(truncate_text('abcd', 4)).toBe('abcd');
  expect(truncate_name('Doughnut(12)', 10)).toBe('Dough…(12)');
});
