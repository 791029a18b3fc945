import type { Block, DropdownOption } from '#plyk';
import { ANYTHING, menu, number, number_shadow, picker_shadow, project_menu, value } from './building/arguments.ts';
import { is_english } from './building/block_language.ts';
import { blocks_of, reporter, statement } from './building/block_table.ts';
import { choice, type InputPart, label, socket } from './building/changing_inputs.ts';
import { choices, show_or_hide } from './building/options.ts';
import { get_block_data_provider as provider } from './building/provider_slot.ts';

const lists = () => provider().get_variables_dropdown('list');
const list_menu = project_menu('VAR', 'variable', lists, () => lists().length - 1);
const list = (name: string) => value(name, 'Array', picker_shadow('lists_get'));
const item = (name: string, check?: string[]) => value(name, check, number_shadow(0));
const position = number('INDEX', 1, '1,,1');

// "No. 3 of", "last item of": only a numbered item has a number

const item_places = choices(['LIST_FIRST', 'first'], ['LIST_LAST', 'last']);
const items_to_delete = choices(['LIST_FIRST', 'first'], ['LIST_LAST', 'last'], ['LIST_ALL', 'all']);

const LIST = socket('VAR', 'Array', picker_shadow('lists_get'));
const INDEX = socket('INDEX', 'Number', number_shadow(1, '1,,1'));

const is_numbered = (block: Block) => (block.get_field_value('TYPE') ?? 'first') === 'first';

/**
 * Which item of which list. English says "of" before the list whatever the item; elsewhere the list comes first, and
 * the word after the number goes with it.
 */
function item_of_list(block: Block, places: () => DropdownOption[], before_number?: string): InputPart[] {
  const place = choice('TYPE', places);
  if (!is_english()) return [LIST, place, ...(is_numbered(block) ? [INDEX, label('ITEM')] : [])];
  return is_numbered(block)
    ? [...(before_number ? [label(before_number)] : []), place, INDEX, label('ITEM'), LIST]
    : [place, label('ITEM'), LIST];
}

export const list_blocks = blocks_of('LISTS_HUE', {
  lists_get: reporter('Array', 'LISTS_GET', list_menu),
  lists_append: statement('LISTS_APPEND', item('VALUE', ANYTHING), list('VAR')),
  lists_insert_value: statement('LISTS_INSERT_VALUE', list('VAR'), position, item('VALUE')),
  lists_delete: {
    ...statement(''),
    layout: (block) => [label('DELETE'), ...item_of_list(block, items_to_delete)],
  },
  lists_replace: {
    ...statement(''),
    layout: (block) => [
      label('REPLACE'),
      ...item_of_list(block, item_places, 'REPLACE_ITEM'),
      label('IS'),
      socket('VALUE', undefined, number_shadow(0, '', 'allow_text="true"')),
    ],
  },
  lists_copy: statement('LISTS_COPY', list('TARGET'), list('VALUE')),
  lists_get_value: {
    ...reporter(true, ''),
    layout: (block) => item_of_list(block, item_places, 'REPLACE_ITEM'),
  },
  lists_length: reporter('Number', 'LISTS_LENGTH', list('VAR')),
  lists_index_of: reporter('Number', 'LISTS_INDEX_OF', item('VALUE'), list('VAR')),
  lists_is_exist: reporter('Boolean', 'LISTS_IS_EXIST', list('VAR'), item('VALUE')),
  show_hide_list: statement('SHOW_HIDE_LIST', menu('FUNC', show_or_hide), list_menu),
});
