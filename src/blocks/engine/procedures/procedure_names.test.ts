import { expect, test } from 'vitest';
import { check_parameter_name, check_procedure_name } from './procedure_names.ts';

test.each([
  ['my_function', undefined],
  ['跳2', undefined],
  ['', 'empty_procedure_name'],
  ['jump', 'procedure_name_exists'],
  ['1st', 'invalid_first_char'],
  ['_a', 'invalid_first_char'],
  ['go up', 'invalid_name'],
  ['function', 'banned_function_name'],
  ['函數', 'banned_function_name'],
])('a function called "%s": %s', (name, error) => {
  expect(check_procedure_name(name, ['jump'])).toBe(error && `name_util/${error}`);
});

test('a parameter needs a name that its function does not have yet', () => {
  expect(check_parameter_name('height', ['height'])).toBe('name_util/parameter_already_exists');
  expect(check_parameter_name('', [])).toBe('name_util/empty_parameter_name');
  expect(check_parameter_name('function', [])).toBeUndefined();
});
