import { expect, test } from 'vitest';
import {
  is_application_version_supported,
  is_tpx_version_too_new,
  new_project_info,
  next_saved_copy,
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

test('the saved copies of a work are offered one after the other, then nothing', () => {
  const newest = new_project_info({ urls: ['first', 'second'], project_url: 'first', project_id: 'id' });
  const second = next_saved_copy(newest);
  expect(second).toMatchObject({ project_url: 'second', url_index: 1, project_id: 'id' });
  expect(second && next_saved_copy(second)).toBeUndefined();
});
