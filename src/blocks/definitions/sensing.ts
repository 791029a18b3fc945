import type { DropdownOption, FieldDropdown } from '#plyk';
import { colour_field, menu, picker_shadow, project_menu, value } from './building/arguments.ts';
import { blocks_of, reporter, statement } from './building/block_table.ts';
import { BlockColor, get_icon_svg, get_num_svg, IconId } from './building/option_icons.ts';
import {
  actors,
  choices,
  EMPTY_OPTION,
  group,
  groups_of_scene,
  key_options,
  legacy_property_options,
  message,
  option,
  property_options,
  width_or_height,
  x_or_y,
} from './building/options.ts';
import { type BasicOption, get_block_data_provider as provider } from './building/provider_slot.ts';

const GREEN = BlockColor.sensing;

const myself_or_actor = (): DropdownOption[] => [option('SELF', '__self'), ...actors()];
const mouse_or_actor = (): DropdownOption[] => [option('MOUSE', '__mouse'), ...actors()];

function properties_of_sprite(this: FieldDropdown) {
  return property_options(this.source_block?.get_field_value('sprite') ?? '__self', GREEN);
}

const numbered_scenes = () =>
  provider()
    .get_scenes()
    .scene_name_to_id.map((scene, index) => ({ ...scene, icon: get_num_svg(GREEN, index + 1) }));

// Touching

const flag = (icon_id: string) => get_icon_svg(icon_id, { size: 20 });
const groups_and_teams = (): DropdownOption[] => [
  group('MENU_GROUP', groups_of_scene(GREEN)),
  group('MENU_CAMP', [
    option('CAMP_RED_ROLE', 'camp_red', flag(IconId.RedFlag)),
    // The green team was once yellow: that is how it is stored.
    option('CAMP_GREEN_ROLE', 'camp_yellow', flag(IconId.GreenFlag)),
    option('CAMP_BLUE_ROLE', 'camp_blue', flag(IconId.BlueFlag)),
  ]),
];

const edges = choices(
  ['BOUNDARY', '__edge'],
  ['BOUNDARY_LEFT', '__edge_left'],
  ['BOUNDARY_RIGHT', '__edge_right'],
  ['BOUNDARY_TOP', '__edge_top'],
  ['BOUNDARY_BOTTOM', '__edge_bottom'],
);

/** A background touches nothing itself, so its scripts must name an actor. The toolbox shows what is usual. */
function bump_subject_options(this: FieldDropdown): DropdownOption[] {
  const is_background = provider().get_current_entity() === provider().get_current_scene();
  return [
    is_background && !this.source_block?.is_in_flyout ? EMPTY_OPTION : option('SELF', '__self'),
    group('MENU_ACTOR', actors()),
    ...groups_and_teams(),
  ];
}

const is_own = ({ value }: BasicOption) => value === provider().get_current_entity();

/** An actor can touch its clones, but looks for others first. */
const bump_target_options = (): DropdownOption[] => [
  group('MENU_ACTOR', [...actors().filter((actor) => !is_own(actor)), ...actors().filter(is_own)]),
  [message('MOUSE'), '__mouse'],
  group('MENU_EDGE', edges()),
  ...groups_and_teams(),
];

/** The first of the other actors, or else the mouse. */
const touched_first = () => (actors().every(is_own) ? 1 : 0);

const stay = choices(['NOT_STAY', 'false'], ['STAY', 'true']);

export const sensing_blocks = blocks_of('SENSING_HUE', {
  mouse_down: reporter(
    'Boolean',
    'MOUSEDOWN',
    menu('mouse_event_type', choices(['MOUSE_DOWN', 'down'], ['MOUSE_CLICK', 'click'], ['MOUSE_UP', 'up'])),
  ),
  check_key: reporter(
    'Boolean',
    'CHECK_KEY',
    menu('key_event_type', choices(['KEYDOWN', 'down'], ['KEYUP', 'up'])),
    menu('key', key_options, 'keyboard'),
  ),
  bump: reporter(
    'Boolean',
    '%1 %{BKY_BUMP_INTO} %2',
    project_menu('sprite1', ['actor', 'group'], bump_subject_options),
    project_menu('sprite2', ['actor', 'group'], bump_target_options, touched_first),
  ),
  bump_into_color: reporter(
    'Boolean',
    '%1 %{BKY_BUMP_INTO_COLOR} %2',
    project_menu('sprite', ['actor', 'group'], bump_subject_options),
    colour_field('color'),
  ),
  self_out_of_boundary: reporter(
    'Boolean',
    'OUT_OF_BOUNDARY',
    menu(
      'boundary',
      choices(
        ['BOUNDARY', '0'],
        ['BOUNDARY_LEFT', '1'],
        ['BOUNDARY_RIGHT', '4'],
        ['BOUNDARY_TOP', '2'],
        ['BOUNDARY_BOTTOM', '3'],
      ),
    ),
  ),
  check_screen: reporter(
    'Boolean',
    'CHECK_SCREEN',
    menu('is_stay', stay),
    value('screen', ['String', 'Number'], picker_shadow('get_sensing_current_scene')),
  ),
  get_3: {
    ...reporter(
      ['Number', 'String'],
      'GET_PROPERTY',
      project_menu('sprite', 'actor', myself_or_actor),
      project_menu('attribute', 'variable', properties_of_sprite),
    ),
    extensions: ['get_property_constain'],
  },
  self_distance_to: reporter('Number', 'DISTANCE_TO', project_menu('sprite', 'actor', mouse_or_actor)),
  get_mouse_info: reporter('Number', 'GET_MOUSE_INFO', menu('position', x_or_y)),
  get_stage_info: reporter('Number', 'GET_STAGE_INFO', menu('info', width_or_height)),
  get_time: reporter(
    'Number',
    'GET_TIME',
    menu(
      'op',
      choices(
        ['YEAR', 'year'],
        ['MONTH', 'month'],
        ['DATE', 'date'],
        ['WEEKDAY', 'week'],
        ['WEEKDAY_NUM', 'week_num'],
        ['HOUR', 'hour'],
        ['MINUTE', 'minute'],
        ['SECOND', 'second'],
      ),
    ),
  ),
  set_timer_state: statement(
    'SET_TIMER_STATE',
    menu(
      'actions',
      choices(['START_TIMER_STATE', 'start'], ['STOP_TIMER_STATE', 'stop'], ['RESET_TIMER_STATE', 'reset']),
    ),
  ),
  get_timer: reporter('Number', 'TIMER'),
  show_hide_timer: statement('SET_TIMER_STATE', menu('state', choices(['SHOW_TIMER', 'show'], ['HIDE_TIMER', 'hide']))),
  enable_voice_detection: {
    ...statement('ENABLE_VOICE_DETECTION', menu('state', choices(['OPEN', 'open'], ['CLOSE', 'close']))),
    extensions: ['disable_inside_warp_loop'],
  },
  get_voice_volume: reporter('Number', 'GET_VOICE_VOLUME'),

  // Stands in inputs only.
  get_sensing_current_scene: reporter(
    'String',
    '%1',
    project_menu('scene', 'scene', numbered_scenes, () => provider().get_scenes().selected_index),
  ),

  // Of older projects; the toolbox offers them no more.
  check_hidden: reporter('Boolean', 'CHECK_HIDDEN', project_menu('actor', 'actor', myself_or_actor)),
  check_sence: reporter(
    'Boolean',
    'CHECK_SENCE',
    menu('options', stay),
    value('index', 'Number', picker_shadow('get_current_scene')),
  ),
  get: reporter(
    'Number',
    'GET_PROPERTY',
    project_menu('sprite', 'actor', myself_or_actor),
    menu('attribute', legacy_property_options),
  ),
  get_2: reporter(
    'Number',
    'GET_PROPERTY',
    project_menu('sprite', 'actor', myself_or_actor),
    menu('attribute', legacy_property_options),
  ),
  reset_timer: statement('RESET_TIMER'),
});
