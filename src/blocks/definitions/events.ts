import { choice_of, type DropdownOption, type FieldDropdown } from '#plyk';
import {
  body,
  condition,
  head_icon_field,
  menu,
  picker_shadow,
  project_menu,
  row_end,
  value,
  WORDS,
} from './building/arguments.ts';
import { blocks_of, hat, hat_around, reporter, statement } from './building/block_table.ts';
import { BlockColor, get_num_svg } from './building/option_icons.ts';
import { choices, key_options, LINE, message, option } from './building/options.ts';
import { get_block_data_provider as provider } from './building/provider_slot.ts';

const presses = choices(
  ['ON_MOUSE_CLICK', 'mouse_click'],
  ['ON_MOUSE_DOWN', 'mouse_down'],
  ['ON_MOUSE_UP', 'mouse_up'],
);
const key_events = choices(['KEYDOWN', 'down'], ['KEYUP', 'up']);

const pressed_things = (): DropdownOption[] => [
  [message('SELF'), '__self'],
  LINE,
  ...provider().get_actors_current_scene(),
  [message('SCENE'), '__scene'],
];

const scenes = () => provider().get_scenes().scene_name_to_id;
const current_scene = () => provider().get_scenes().selected_index;
const neighbours = () => [option('NEXT_SCENE', '__next_scene'), option('PREVIOUS_SCENE', '__previous_scene')];

const numbered_scenes = () =>
  scenes().map((scene, index) => ({ ...scene, icon: get_num_svg(BlockColor.event, index + 1) }));

const broadcast = value('message', WORDS, picker_shadow('broadcast_input'));
/** A run drops the names that no block has, so that the list may lack one that was undone or comes from a co-editor. */
function broadcasts(this: FieldDropdown) {
  const names = provider().get_broadcasts();
  const value = this.get_value();
  const example = names.at(-1);
  if (!value || !example || choice_of(names, value)) return names;
  return [...names, { ...example, text: value, value }];
}

const scene_picker = picker_shadow('get_current_scene');

export const event_blocks = blocks_of('EVENTS_HUE', {
  start_on_click: {
    ...hat('START_ON_CLICK', head_icon_field('BLOCK_START_ICON')),
    members: { is_named_with_next: true },
  },
  sprite_on_tap: hat_around(
    'SPRITE_ON_TAP',
    head_icon_field('BLOCK_TAB_ICON'),
    project_menu('actor', 'actor', pressed_things),
    menu('type', presses),
    row_end,
    body,
  ),
  on_keydown: hat_around(
    'ON_KEYDOWN',
    head_icon_field('BLOCK_KEYBOARD_ICON'),
    menu('key_event_type', key_events),
    menu('key', key_options, 'keyboard'),
    row_end,
    body,
  ),
  when: hat_around('WHEN', head_icon_field('BLOCK_MSG_ICON'), condition('condition'), body),
  self_listen: hat_around('SELF_LISTEN', head_icon_field('BLOCK_MSG_ICON'), broadcast, row_end, body),
  self_broadcast: statement('SELF_BROADCAST', broadcast),
  self_broadcast_and_wait: statement('SELF_BROADCAST_AND_WAIT', broadcast),
  on_running_group_activated: hat('ON_RUNNING_GROUP_ACTIVATED', head_icon_field('BLOCK_MSG_ICON')),
  switch_to_screen: statement('SWITCH_TO_SCREEN', value('screen', ['String', 'Number'], scene_picker)),

  // Stand in inputs only.
  broadcast_input: {
    ...reporter('String', '%1', project_menu('MESSAGE', 'broadcast', broadcasts, 1)),
    colour: '#ffffff',
  },
  get_current_scene: reporter(
    ['String', 'Number'],
    '%1',
    project_menu('scene', 'scene', () => [...numbered_scenes(), LINE, ...neighbours()], current_scene),
  ),

  // Of older projects; the toolbox offers them no more.
  self_on_tap: hat_around('SELF_ON_TAP', head_icon_field('BLOCK_TAB_ICON'), menu('type', presses), row_end, body),
  backdrop_on_change: hat_around(
    'WHEN_BACKDROP_CHANGE_TO',
    head_icon_field('BLOCK_MSG_ICON'),
    project_menu('sprite', 'scene', numbered_scenes, current_scene),
    row_end,
    body,
  ),
  set_scene: statement(
    'SWITCH_BACKDROP_TO',
    project_menu('scene', 'scene', () => [...scenes(), ...neighbours()], current_scene),
  ),
  set_scene_by_index: statement('SWITCH_BACKDROP_TO', value('index', 'Number', scene_picker)),
});
