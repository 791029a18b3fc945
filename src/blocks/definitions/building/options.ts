/** Entries of the menus on blocks. Texts are read when a menu is asked for, so that they follow the language. */
import { type DropdownOption, type OptionIcon, Plyk } from '#plyk';
import { get_icon_svg, IconId } from './option_icons.ts';
import { type BasicOption, get_block_data_provider } from './provider_slot.ts';

type Option = DropdownOption;

/** A key without a text stands for itself: signs and the names of functions. */
export const message = (key: string) => Plyk.Msg[key] ?? key;

/** Fixed entries: key of the text, and the value as it is stored. */
export const choices =
  (...entries: [key: string, value: string][]) =>
  (): Option[] =>
    entries.map(([key, value]) => [message(key), value]);

export const option = (key: string, value: string, icon?: OptionIcon): BasicOption => ({
  type: 'basic',
  text: message(key),
  value,
  ...(icon && { icon }),
});

/** A menu inside the menu. */
export const group = (key: string, options: Option[]): Option => ({ type: 'group', name: message(key), options });

export const LINE: Option = { type: 'line' };

/** Stands in a menu that has nothing to choose from, and in a field whose thing is gone. */
export const EMPTY_OPTION: BasicOption = { type: 'basic', text: '?', value: '?' };

/** Creates something when it is chosen: "__add_" and what. */
export const add_entry = (kind: string): BasicOption => ({ type: 'basic', text: '', value: `__add_${kind}` });

// What several categories offer

export const increase_or_decrease = choices(['INCREASE', 'increase'], ['DECREASE', 'decrease']);
export const show_or_hide = choices(['SHOW', 'show'], ['HIDE', 'hide']);
export const width_or_height = choices(['WIDTH', 'width'], ['HEIGHT', 'height']);
export const x_or_y = choices(['X', 'x'], ['Y', 'y']);

/** Keys as their codes, with the arrows, and "any". */
export const key_options = (): Option[] => [
  ...[...'ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789'].map((key): Option => [key, String(key.charCodeAt(0))]),
  ['↑', '38'],
  ['↓', '40'],
  ['→', '39'],
  ['←', '37'],
  ...choices(['KEY_SPACE', '32'], ['KEY_ENTER', '13'], ['KEY_ANY', 'any'])(),
];

/** The actors of the scene, without the "?" that the provider puts first. */
export const actors = () => get_block_data_provider().get_actors_current_scene().slice(1);

export function self_and_actors(): Option[] {
  const others = actors();
  return [option('SELF', '__self'), ...(others.length > 0 ? [LINE, ...others] : [])];
}

export function actors_or_empty(): Option[] {
  const list = actors();
  return list.length > 0 ? list : [EMPTY_OPTION];
}

export const groups_of_scene = (colour: string): Option[] =>
  get_block_data_provider()
    .get_groups_current_scene()
    .map((entry) => ({ ...entry, icon: get_icon_svg(IconId.Group, { color: colour }) }));

const ACTOR_EFFECTS: [key: string, value: string][] = [
  ['HUE', '7'],
  ['ALPHA', '8'],
  ['BRIGHTNESS', '9'],
  ['PIXELATE', '10'],
  ['DISPLACEMENT', '11'],
  ['TWIST', '12'],
  ['GREY', '13'],
  ['ASCII', '14'],
];

/** What can be asked of an actor; its own variables are named by their ids. */
export const property_options = (actor_id: string, colour: string): Option[] => [
  ...choices(['POSITION_X', '0'], ['POSITION_Y', '1'], ['STYLE_NUMBER', '2'], ['STYLE_NAME', '4'])(),
  group('MENU_SHAPE', choices(['DIRECTION', '3'], ['SIZE', '5'], ['WIDTH', '16'], ['HEIGHT', '17'])()),
  group('MENU_EFFECT', choices(...ACTOR_EFFECTS)()),
  group('MENU_ACTOR_VAR', get_block_data_provider().get_entity_variables_dropdown('any', actor_id, colour)),
];

/** The same in older scripts. */
export const legacy_property_options = choices(
  ['POSITION_X', '0'],
  ['POSITION_Y', '1'],
  ['STYLE_NUMBER', '2'],
  ['ROTATION', '3'],
  ['STYLE_NAME', '4'],
  ['SIZE', '5'],
  ...ACTOR_EFFECTS,
  ['SPEED', '15'],
);
