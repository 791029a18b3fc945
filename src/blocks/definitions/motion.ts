/*
 * Builds the table of blocks that move, turn and place an actor or set its team. Each entry joins
 * a message key with arguments, whose names and menu values must stay as saved blocks have them.
 * Menus that show actors or translated team names are functions, so their options are made when
 * asked for.
 */
import type { DropdownOption } from '#plyk';
import { dial, menu, number, project_menu } from './building/arguments.ts';
import { blocks_of, statement } from './building/block_table.ts';
import { get_icon_svg, IconId } from './building/option_icons.ts';
import {
  actors,
  actors_or_empty,
  choices,
  group,
  increase_or_decrease,
  message,
  option,
  x_or_y,
} from './building/options.ts';

/**
 * Gives the three flags one size.
 */
const flag = (icon_id: string) => get_icon_svg(icon_id, { size: 20 });

/**
 * An option here is a text, the stored value and, but for `no_camp`, an icon.
 */
const teams = (): DropdownOption[] => [
  [message('CAMP_RED'), 'camp_red', flag(IconId.RedFlag)],
  // The green team was once yellow: that is how it is stored.
  [message('CAMP_GREEN'), 'camp_yellow', flag(IconId.GreenFlag)],
  [message('CAMP_BLUE'), 'camp_blue', flag(IconId.BlueFlag)],
  [message('NO_CAMP'), 'no_camp'],
];

/**
 * The outer call only fixes the value that stands for the mouse; the actors are read when the
 * inner function runs. The two blocks that use it store different words, `__mouse` and
 * `__pointer`, so they cannot share one list.
 */
const places = (mouse: string) => (): DropdownOption[] => [
  option('MOUSE', mouse),
  option('RANDOM', '__random'),
  group('MENU_ACTOR', actors()),
];

/**
 * Saved blocks hold their axis under `coordinary`, so the name must be kept letter for letter.
 */
const axis = menu('coordinary', x_or_y);
const increase = menu('increase', increase_or_decrease);

/**
 * Arguments fill the places of a message in order: self_glide_coordinate passes time, axis,
 * direction and value, and moving one would put it at another's place in the sentence. The older
 * self_glide_position has no menu for the direction.
 */
export const motion_blocks = blocks_of('ACTIONS_HUE', {
  self_go_forward: statement('SELF_GO_FORWARD', number('steps', 10)),
  self_rotate: statement('SELF_ROTATE', number('degrees', 30)),
  self_rotate_around: statement(
    'SELF_ROTATE_AROUND',
    project_menu('sprite', 'actor', actors_or_empty),
    number('degrees', 30),
  ),
  self_shake: statement('SELF_SHAKE', number('time', 1, '0')),
  self_bounce_off_edge: statement('SELF_BOUNCE_OFF_EDGE'),
  self_point_towards: statement('SELF_POINT_TOWARDS', dial('degrees', 90, '-180,180,,true')),
  self_face_to: statement('SELF_FACE_TO', project_menu('sprite', 'actor', places('__mouse'))),
  self_move_to: statement('SELF_MOVE_TO', number('x', 0), number('y', 0)),
  self_move_specify: statement('SELF_MOVE_SPECIFY', project_menu('target', 'actor', places('__pointer'))),
  self_set_position: statement('SELF_SET_POSITION', axis, number('value', 100)),
  self_change_coordinate: statement('SELF_CHANGE_COORDINATE', axis, increase, number('value', 100)),
  self_glide_to: statement('SELF_GLIDE_TO', number('x', 0), number('y', 0), number('time', 1, '0')),
  self_glide_coordinate: statement(
    'SELF_GLIDE_COORDINATE',
    number('time', 1, '0'),
    axis,
    increase,
    number('value', 200),
  ),
  self_set_draggable: statement(
    'SELF_SET_DRAGGABLE',
    menu('draggable', choices(['DRAGGABLE', '1'], ['UNDRAGGABLE', '0'])),
  ),
  self_set_rotation_type: statement(
    'SELF_SET_ROTATION_TYPE',
    menu('rotation_type', choices(['FREE_ROTATE', '0'], ['LEFT_RIGHT_ROTATE', '1'], ['NOT_ROTATE', '2'])),
  ),
  self_set_role_camp: statement('SELF_SET_ROLE_CAMP', menu('role_camp', teams)),

  // Of older projects; the toolbox offers them no more.
  self_change_position: statement('SELF_CHANGE_POSITION', axis, number('value', 100)),
  self_glide_position: statement('SELF_GLIDE_POSITION', number('time', 1, '0'), axis, number('value', 200)),
});
