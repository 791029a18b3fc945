// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { set_up_blocks } from '#blocks/definitions/testing/small_project.ts';
import { type FieldDropdown, list_choices, Workspace } from '#plyk';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { note, open_theatre } from '#runtime/testing/theatre.ts';
import { block, entity } from '#vorn/testing';
import { device_widget_manager, widget_functions } from './device_widget_manager.ts';
import { register_widget_menus, widget_blocks } from './widget_blocks.ts';
import type { WidgetEvent, WidgetInfo } from './widget_info.ts';
import { widget_registry } from './widget_registry.ts';

vi.mock('#runtime/functions/messages.ts');
// Faked before any block is built, so that a block's delayed choice of a device happens only when
// the test runs the timers.
vi.useFakeTimers();

const bells = ['front', 'back'].map((value) => ({ label: `${value} door`, value }));
/**
 * One event block with two menus. Only the first has a default text, so only that one offers an
 * entry for all bells.
 */
const info: WidgetInfo = {
  ...{ type: 'BELLS', title: 'Bells', icon: '', color: '#00AFC3' },
  groups: [
    [
      {
        type: 'event',
        key: 'rings',
        params: [
          { key: 'did', fieldType: 'dropdown', defaultText: 'a bell', fieldOptions: bells },
          { key: 'status', fieldType: 'dropdown', fieldOptions: [{ label: 'once', value: '1' }] },
        ],
      },
    ],
  ],
};

/**
 * Replaced when the widget is created; from then on it plays the part of a device that reports
 * something.
 */
let tell: (event: WidgetEvent) => void = () => {};
widget_registry.add({
  BELLS: {
    ...{ info, card: { image: '', help_url: '', report_label: '' }, help: {} },
    async create(on_event) {
      tell = on_event;
      return { connect: async () => {}, disconnect: async () => {}, operations: {} };
    },
  },
});
set_up_blocks();
// The extension and the definitions must both be in place before the test builds a BELLS_rings
// block.
register_widget_menus();
block_definitions.add(widget_blocks(info));
function_groups.add({ BELLS: (parts) => widget_functions(parts, info) });
const theatre = open_theatre();
theatre.add_actor('cat');

// "a bell" is the entry that stands for all of them, so both bells start the script; a named door
// hears only its own.
test.each([
  ['a bell', ['front', 'back']],
  ['back door', ['back']],
])('the event block of "%s" hears %j', async (entry, heard) => {
  // Connecting creates the widget, which hands over the callback that tell needs.
  await device_widget_manager.connect('BELLS');
  const hat = new Workspace().new_block('BELLS_rings');
  const menu = hat.get_field('did') as FieldDropdown;
  // Chosen by the visible text, as a user would. For "a bell" the value is "none", not "?", so the
  // timers must leave it alone.
  menu.set_value(list_choices(menu.get_options()).find(({ text }) => text === entry)?.value ?? '');
  // A block takes the first device by itself only while nothing is chosen.
  vi.runAllTimers();
  expect(menu.get_text()).toBe(entry);
  theatre.begin([entity('cat', [block('BELLS_rings', { did: menu.get_value(), status: '1' }), note('ding')])]);
  // Sends one event per bell and lets three frames pass for the script to write its "ding". A
  // longer list of notes means that the bell was heard.
  const rings = bells.filter(({ value: did }) => {
    const before = theatre.noted().length;
    tell({ type: 'rings', did, status: '1' });
    theatre.pass_frames(3);
    return theatre.noted().length > before;
  });
  expect(rings.map(({ value }) => value)).toEqual(heard);
});
