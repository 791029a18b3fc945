import { expect, test } from 'vitest';
import {
  get_project_info,
  is_application_version_supported,
  is_tpx_version_too_new,
  next_project_url,
  set_project_info,
} from './project_info.ts';

test.each([
  ['4.11.99', true],
  ['4.12.0', false],
  ['4.10.3', true],
  ['5.0.0', true],
  ['5.0.1', false],
  ['4.11', false],
  ['3.99.9', true],
])('a document of version %s opens without a question: %s', (version, supported) => {
  expect(is_application_version_supported(version)).toBe(supported);
});

test('the format version counts as a number', () => {
  expect([25, 26, '25', '100'].map(is_tpx_version_too_new)).toEqual([false, true, false, true]);
});

test('the copies of a work are offered one after the other, then nothing', () => {
  set_project_info(['first', 'second'], 0, 'id', 'Game', '');
  expect(get_project_info().project_url).toBe('first');
  expect([next_project_url(), next_project_url(), next_project_url()]).toEqual(['second', undefined, undefined]);
  expect(get_project_info().url_index).toBe(2);
});
