import { expect, test } from 'vitest';
import { FieldNumber } from '../fields/field_number.ts';
import { BU } from './block_utils.ts';

const { base, array } = BU;

test('options are laid over their defaults', () => {
  const on_end = () => {};
  const defaults = { a: 1, b: { c: 2, d: 3 }, list: [1, 2], on_end };
  expect(base.parse_attr_deep(defaults)).toBe(defaults);
  expect(base.parse_attr_deep(defaults, { b: { c: 5 }, list: [9], e: 9, a: null })).toEqual({
    a: 1,
    b: { c: 5, d: 3 },
    list: [9],
    on_end,
  });
  expect(base.parse_attr_deep(defaults, { b: 7 }).b).toEqual({ c: 2, d: 3 });
  expect(defaults.b.c).toBe(2);
});

test('kinds of fields and options are told apart', () => {
  class FieldAngle extends FieldNumber {
    override field_type = 'field_angle';
  }
  expect(base.is_field_number(new FieldAngle())).toBe(true);
  expect(base.is_field_dropdown(undefined)).toBe(false);
  expect(base.is_old_dropdown_option(['text', 'value'])).toBe(true);
  expect(base.is_old_dropdown_option({ type: 'basic', text: '', value: '' })).toBe(false);
});

test('lists are compared by identity and measured', () => {
  const item = {};
  expect([array.equals([item], [item]), array.equals([{}], [{}]), array.equals([item], item)]).toEqual([
    true,
    false,
    false,
  ]);
  const list = [1, 2, 1];
  expect([array.remove(list, 1), array.remove(list, 5), list]).toEqual([true, false, [2, 1]]);
  expect([array.shortest_string_length(['abc', 'a', 'ab']), array.shortest_string_length([])]).toEqual([1, 0]);
});
