// @vitest-environment page
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { en_US } from '#locales/en_US.ts';
import { type FieldDropdown, Plyk, Workspace } from '#plyk';
import { set_up_blocks, small_project, speak } from '../testing/small_project.ts';
import type { WidgetRequest } from './widget_request.ts';

beforeAll(() => {
  speak(en_US, 'en');
  set_up_blocks();
});

const show_widget = vi.spyOn(small_project, 'show_widget');
const hide_widget = vi.spyOn(small_project, 'hide_widget');
beforeEach(() => {
  Plyk.widget_div.hide();
  vi.clearAllMocks();
});

/** Opens a field that is drawn at a height of the window, 20 px high and 80 wide. */
function open(type: string, name: string, top = 100, scale = 1): { field: FieldDropdown; request: WidgetRequest } {
  const workspace = Object.assign(new Workspace(), { get_scale: () => scale });
  const block = workspace.new_block(type);
  const field = block.get_field(name) as FieldDropdown;
  const frame = { left: 50, top, bottom: top + 20, width: 80 };
  field.svg_group = Object.assign(document.createElementNS('http://www.w3.org/2000/svg', 'g'), {
    getBoundingClientRect: () => frame as DOMRect,
  }) as SVGGElement;
  block.show_editor?.((value) => field.set_value(value), field.get_value(), field);
  return { field, request: show_widget.mock.lastCall?.[0] as WidgetRequest };
}

test.each([
  [100, 1, { left: 50, top: 126 }],
  [100, 1.5, { left: 50, top: 129 }],
  [innerHeight / 2, 1, { left: 50, bottom: innerHeight / 2 + 6 }],
])('a menu at the height %s and scale %s opens at %o', (top, scale, position) => {
  expect(open('stop', 'scope', top, scale).request).toMatchObject({ position, type: 'dropdown', is_have_index: false });
});

test.each([
  ['on_keydown', 'key', { type: 'keyboard', is_have_index: false }],
  ['get_current_scene', 'scene', { type: 'dropdown', is_have_index: 'scene', item_type: { img_type: 'scene' } }],
  ['get_audios', 'sound_id', { type: 'dropdown', is_have_index: true }],
])('%s asks for its own kind of menu', (type, name, expected) => {
  expect(open(type, name).request).toMatchObject(expected);
});

test('a choice sets the field and closes the menu, once', () => {
  const { field, request } = open('stop', 'scope', 100, 0.8);
  expect(request.block_info).toEqual({ scale: 1, field_width: 80 });
  request.set_value('2');
  Plyk.widget_div.hide();
  expect(field.get_value()).toBe('2');
  expect(hide_widget).toHaveBeenCalledTimes(1);
});
