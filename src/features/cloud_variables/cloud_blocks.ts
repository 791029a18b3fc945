/*
 * Defines the shape of the cloud variable, ranking, player and cloud list blocks: their fields,
 * sockets, menus and output types. Most are plain argument lists given to a reporter or statement
 * builder. Three list blocks instead have a layout function that works out their parts from the
 * block's current choice. The menus of variables and lists get their entries from the block data
 * provider, filtered by kind.
 */
import {
  ANYTHING,
  block_image_field,
  menu,
  number,
  number_shadow,
  project_menu,
  value,
} from '#blocks/definitions/building/arguments.ts';
import { blocks_of, type MenuRecord, reporter, statement } from '#blocks/definitions/building/block_table.ts';
import { choice, type InputPart, image_part, label, socket } from '#blocks/definitions/building/changing_inputs.ts';
import { choices, increase_or_decrease, show_or_hide } from '#blocks/definitions/building/options.ts';
import { type CloudKind, get_block_data_provider } from '#blocks/definitions/building/provider_slot.ts';
import { BINDING, type Block, type DropdownOption, Plyk } from '#plyk';

/**
 * The provider is looked up at each call and not when this table is built, so a menu offers what
 * exists at that moment.
 */
const options_of = (kinds: CloudKind[]) => () => get_block_data_provider().get_cv_dropdown(kinds);

/** A new block shows the last entry. */
const cloud_menu = (name: string, ...kinds: CloudKind[]) =>
  project_menu(name, 'cloud_variable', options_of(kinds), () => options_of(kinds)().length - 1);

const variable_icon = block_image_field('BLOCK_CLOUD_VAR_HEAD');
/**
 * Public and private variables share one menu here; the ranking block below asks for private ones
 * alone.
 */
const variable = (name: string) => cloud_menu(name, 'public', 'private');

/**
 * Each key is also the block's id in the toolbox category, the converters and the help texts, so a
 * rename has to reach them all. The same goes for field names: the change block calls its variable
 * field 'valname', and its converter reads that name.
 */
export const cloud_variable_blocks = blocks_of('CLOUD_HUE', {
  cloud_variables_get: reporter(['Number', 'String'], 'CLOUD_VARIABLES_GET', variable_icon, variable('VAR')),
  cloud_variables_set: statement(
    'CLOUD_VARIABLES_SET',
    variable_icon,
    variable('VAR'),
    value('VALUE', ANYTHING, number_shadow(0)),
  ),
  change_cloud_variable: statement(
    'CLOUD_VARIABLE_CHANGE',
    variable_icon,
    variable('valname'),
    menu('method', increase_or_decrease),
    value('n', ANYTHING, number_shadow(1)),
  ),
  show_hide_cloud_variable: statement(
    'SHOW_HIDE_CLOUD_VARIABLE',
    variable_icon,
    menu('FUNC', show_or_hide),
    variable('VAR'),
  ),
  show_ranking: statement('SHOW_RANKING', variable_icon, cloud_menu('VAR', 'private')),
  hide_ranking: statement('HIDE_RANKING', variable_icon),
  is_ranking_show_hide: reporter('Boolean', 'IS_RANKING', variable_icon, menu('VAL', show_or_hide)),
  username_get: reporter('String', 'USERNAME', variable_icon),
  user_id_get: reporter('String', 'USER_ID', variable_icon),
  connected_users_get: reporter('Number', 'CONNECTED_USERS', variable_icon),
});

const list_icon = block_image_field('BLOCK_CLOUD_LIST_HEAD');
const list = cloud_menu('VAR', 'public_list');
/**
 * Blocks that store the item pass ANYTHING as the check; the two that search for an item pass
 * none.
 */
const item = (check?: string[]) => value('VALUE', check, number_shadow(0));

/**
 * The blocks with a layout do not use the project menu built above, so this tells separately that
 * their VAR field holds a cloud variable.
 */
const list_menu: Record<string, MenuRecord> = { VAR: { names: ['cloud_variable'] } };

const ICON = image_part('BLOCK_CLOUD_LIST_HEAD');
/**
 * The list menu as a layout part. It has to use the field name VAR, which the converters read.
 */
const LIST: InputPart = {
  name: 'VAR',
  lasting: true,
  append(block) {
    const Dropdown = Plyk.di_container.get(BINDING.FieldDropdown);
    const lists = options_of(['public_list']);
    // Same rule as in cloud_menu: with three lists the selected index is 2, the last one.
    const field = new Dropdown({ menu_generator_advanced: lists, selected_index: () => lists().length - 1 });
    return block.append_dummy_input('VAR').append_field(field, 'VAR');
  },
};

/**
 * Each pair is a message key and the value stored in the field. The stored values decide the
 * layout below, so 'nth' must stay the same in both places.
 */
const item_places = choices(['CLOUD_LIST_FIRST', 'nth'], ['CLOUD_LIST_LAST', 'last']);
const items_to_delete = choices(['CLOUD_LIST_FIRST', 'nth'], ['CLOUD_LIST_LAST', 'last'], ['CLOUD_LIST_ALL', 'all']);

/** Which item of which list: only a numbered item has a number. */
function item_of_list(block: Block, places: () => DropdownOption[]): InputPart[] {
  const index = [socket('INDEX', 'Number', number_shadow(1, '1,,1')), label('CLOUD_ITEM')];
  // A block that is still being built may have no TYPE yet; it counts as 'nth', the first choice,
  // and so gets the number socket. Once the user picks 'last' or 'all', the socket and its label
  // are left out.
  return [LIST, choice('TYPE', places), ...((block.get_field_value('TYPE') ?? 'nth') === 'nth' ? index : [])];
}

export const cloud_list_blocks = blocks_of('CLOUD_LIST_HUE', {
  cloud_lists_get: reporter('Array', 'CLOUD_LISTS_GET', list_icon, list),
  cloud_lists_append: statement(
    'CLOUD_LISTS_APPEND',
    list_icon,
    item(ANYTHING),
    list,
    menu('POS', choices(['LAST', 'last'], ['FIRST', 'first'])),
  ),
  cloud_lists_insert_value: statement(
    'CLOUD_LISTS_INSERT_VALUE',
    list_icon,
    item(ANYTHING),
    list,
    number('INDEX', 1, '1,,1'),
  ),
  cloud_lists_delete: {
    ...statement(''),
    menus: list_menu,
    // Only deletion offers 'all'. The message given to statement is empty because the parts come
    // from here.
    layout: (block) => [ICON, label('CLOUD_DELETE'), ...item_of_list(block, items_to_delete)],
  },
  cloud_lists_replace: {
    ...statement(''),
    menus: list_menu,
    // The replacement value comes after the item's parts, so it stays whether or not the number
    // socket is there.
    layout: (block) => [
      ICON,
      label('CLOUD_REPLACE'),
      ...item_of_list(block, item_places),
      label('IS'),
      socket('VALUE', undefined, number_shadow(0, '', 'allow_text="true"')),
    ],
  },
  cloud_lists_get_value: {
    ...reporter(true, ''),
    menus: list_menu,
    layout: (block) => [ICON, ...item_of_list(block, item_places)],
  },
  cloud_lists_length: reporter('Number', 'CLOUD_LISTS_LENGTH', list_icon, list),
  cloud_lists_index_of: reporter('Number', 'CLOUD_LISTS_INDEX_OF', list_icon, item(), list),
  cloud_lists_is_exist: reporter('Boolean', 'CLOUD_LISTS_IS_EXIST', list_icon, list, item()),
  show_hide_cloud_list: statement('SHOW_HIDE_CLOUD_LIST', list_icon, menu('FUNC', show_or_hide), list),
});
