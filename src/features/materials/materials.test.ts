import { expect, test } from 'vitest';
import { toggle_all_frames, toggle_frame } from './dialog/frame_selection.ts';
import { sanitize_group_name } from './group_names.ts';
import { matches_keyword, material_display_name, new_placeholder } from './material_item.ts';
import { refusal_of_upload } from './upload_checks.ts';

const cat = JSON.stringify({ zh: '猫', en: 'Black Cat' });

test.each([
  [cat, 'zh', '猫'],
  [cat, 'fr', 'Black Cat'],
  ['my file', 'en', 'my file'],
  ['12', 'en', '12'],
  ['null', 'en', 'null'],
])('the name %s reads in %s as %s', (name, language, shown) => {
  expect(material_display_name(name, language)).toBe(shown);
});

test.each([
  [cat, 'cAT', true],
  [cat, '猫', true],
  [cat, 'zh', false],
  [cat, '"', false],
  ['My file', 'my', true],
])('searching %s for %s finds it: %s', (name, keyword, is_found) => {
  expect(matches_keyword(new_placeholder(name, 'UPLOADED'), keyword)).toBe(is_found);
});

test.each([
  ['', undefined, '%empty_name'],
  ['##', undefined, '%illegal_name'],
  [' ab#c ', undefined, 'abc'],
  ['My Group', undefined, 'My Group-1'],
  ['Trip-2', undefined, 'Trip-4'],
  ['trip-2', 'trip-2', 'trip-2'],
])('a group named "%s" (before: %s) becomes %s', (typed, current, name) => {
  const groups = ['trip-2', 'TRIP-3'].map((id) => ({ id, name: id }));
  expect(sanitize_group_name(typed, groups, current)).toBe(name);
});

test.each([
  [5_242_881, 'image/gif', 'material_dialog/content/upload_size_limit'],
  [0, 'image/png', 'material_dialog/content/upload_file_empty'],
  [9, 'image/gif', 'upload_error/drag_gif_tip'],
  [9, 'image/svg+xml', 'material_dialog/content/upload_error'],
  [5_242_880, 'audio/mpeg', undefined],
])('an upload of %d bytes of %s is refused with %s', (size, type, message) => {
  expect(refusal_of_upload({ size, type })?.[0]).toBe(message);
});

test('frames keep the order of the picks, and no more are picked than fit', () => {
  expect(toggle_frame([0, 3], 2, 3)).toEqual({ selection: [0, 3, 2], is_limited: false });
  expect(toggle_frame([0, 3], 2, 2)).toEqual({ selection: [0, 3], is_limited: true });
  expect(toggle_frame([0, 3], 0, 2).selection).toEqual([3]);
  expect(toggle_all_frames([11, 1], 12, 4)).toEqual({ selection: [11, 1, 0, 2], is_limited: true });
  expect(toggle_all_frames([2], 3, 3)).toEqual({ selection: [0, 1, 2], is_limited: false });
  expect(toggle_all_frames([2, 0, 1], 3, 3).selection).toEqual([]);
});
