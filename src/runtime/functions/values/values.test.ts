// @vitest-environment page
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { note, open_theatre } from '#runtime/testing/theatre.ts';
import { VariableScope, type VariableSpec } from '#vorn';
import { block, get, set, type TestBlock, type TestPart, text } from '#vorn/testing';

let theatre: ReturnType<typeof open_theatre>;
beforeAll(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  theatre = open_theatre();
  theatre.add_actor('cat');
});
beforeEach(() => void vi.useFakeTimers({ toFake: ['performance'] }));

const abc: VariableSpec = { id: 'abc', type: 'list', value: ['a', 'b', 'c'], scope: VariableScope.global };
const word: VariableSpec = { id: 'word', type: 'any', value: 'hi', scope: VariableScope.global };
const VAR = block('lists_get', { VAR: 'abc' });
const run = (...script: TestBlock[]) => theatre.run('cat', script, { specs: structuredClone([abc, word]) });

const remove = (INDEX: TestPart) => block('lists_delete', { VAR, TYPE: 'first', INDEX });
const insert = (INDEX: TestPart) => block('lists_insert_value', { VAR, INDEX, VALUE: text('y') });
const replace = (INDEX: TestPart) => block('lists_replace', { VAR, TYPE: 'first', INDEX, VALUE: text('z') });

test.each<[string, TestBlock[], string]>([
  ['the last item counted from the end', [remove(-1)], 'ab'],
  ['an item past the end', [remove(10)], 'abc'],
  ['an item before the start', [remove(-10)], 'bc'],
  ['item 0', [remove(0)], 'abc'],
  ['the last item', [block('lists_delete', { VAR, TYPE: 'last' })], 'ab'],
  ['all items', [block('lists_delete', { VAR, TYPE: 'all' })], ''],
  ['before the first', [insert(1)], 'yabc'],
  ['at the end', [insert(-1)], 'abcy'],
  ['before the last', [insert(-2)], 'abyc'],
  ['far behind', [insert(10)], 'abcy'],
  ['in place of item 2', [replace(2)], 'azc'],
  ['in place of an item that is not there', [replace(10)], 'abcz'],
  ['in place of the last', [block('lists_replace', { VAR, TYPE: 'last', VALUE: text('z') })], 'abz'],
  [
    'in place of the last of none',
    [block('lists_delete', { VAR, TYPE: 'all' }), block('lists_replace', { VAR, TYPE: 'last', VALUE: text('z') })],
    'z',
  ],
  ['one after the other', [remove(-10), replace(10), insert(-1)], 'bczy'],
])('a list is changed: %s', (_, changes, items) => {
  expect(run(...changes, note(VAR))).toEqual([[...items]]);
});

const item = (INDEX: TestPart) => block('lists_get_value', { VAR, TYPE: 'first', INDEX });
const find = (VALUE: TestPart) => block('lists_index_of', { VAR, VALUE });

test.each<[string, TestPart, unknown]>([
  ['item 1', item(1), ['a']],
  ['item -1', item(-1), ['c']],
  ['item 0', item(0), 'lists_get_value_bad_index'],
  ['item 4 of three', item(4), 'lists_get_value_bad_index'],
  ['item "1"', item(text('1')), 'invaild_list_index'],
  ['the last item', block('lists_get_value', { VAR, TYPE: 'last' }), ['c']],
  ['the place of b', find(text('b')), [2]],
  ['the place of what is not there', find(2), [0]],
  ['the length of a text', block('lists_length', { VAR: text('abc') }), 'only_list_type_supported'],
])('a list is read: %s', (_, question, answer) => {
  expect(run(note(question))).toEqual(answer);
});

test('a copied list shares nothing with the other', () => {
  const TARGET = block('lists_get', { VAR: 'out' });
  expect(run(note(1), block('lists_copy', { TARGET, VALUE: VAR }), remove(1))).toEqual(['a', 'b', 'c']);
});

const calculate = (A: TestPart, OP: string, B: TestPart) => block('math_arithmetic', { A, OP, B });
const cut = (NUM0: number, NUM1?: number) =>
  block('text_select_changeable', { STRING: text('hello'), NUM0, ...(NUM1 !== undefined && { NUM1 }) });
const convert = (original_value: TestPart, type: string) => block('convert_type', { original_value, type });

test.each<[string, TestPart, unknown]>([
  ['0.1 + 0.2', calculate(0.1, 'ADD', 0.2), 0.3],
  ['7 / 0', calculate(7, 'DIVIDE', 0), Number.POSITIVE_INFINITY],
  ['"3" + 4', calculate(text('3'), 'ADD', 4), '34'],
  ['characters 4 to 2', cut(4, 2), 'lle'],
  ['character 9 of five', cut(9), ''],
  ['" 12 " as a number', convert(text(' 12 '), 'number'), 12],
  ['"cat" as a number', convert(text('cat'), 'number'), 'cat'],
  ['"0" as true or false', convert(text('0'), 'boolean'), true],
  ['a list as a text', convert(VAR, 'string'), 'a,b,c'],
])('%s', (_, question, answer) => {
  expect(run(note(question))).toEqual([answer]);
});

test.each([
  [1, 3, [1, 2, 3]],
  [3, 1, [1, 2, 3]],
  [0.57, 2.57, [0.57, 1.57, 2.57]],
  [0.5, 3, [0.5, 1.5, 2.5]],
])('a random number from %d to %d can be each of the three', (a, b, expected) => {
  const numbers = run(...Array.from({ length: 200 }, () => note(block('random', { a, b })))) as number[];
  expect([...new Set(numbers)].sort()).toEqual(expected);
});

test('a variable grows by a number, a text gets longer, a list stays', () => {
  const change = (valname: string, n: number) => block('change_variable', { valname, method: 'increase', n });
  const script = [
    change('word', 1),
    note(get('word')),
    set('word', 2),
    change('word', 1),
    note(get('word')),
    change('abc', 1),
  ];
  expect(run(...script, note(VAR))).toEqual(['hi1', 3, ['a', 'b', 'c']]);
});
