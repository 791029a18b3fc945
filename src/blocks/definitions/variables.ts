import type { FieldDropdown } from '#plyk';
import { ANYTHING, menu, number_shadow, project_menu, value } from './building/arguments.ts';
import { blocks_of, reporter, statement } from './building/block_table.ts';
import { increase_or_decrease, show_or_hide } from './building/options.ts';
import { get_block_data_provider as provider } from './building/provider_slot.ts';

const variables = () => provider().get_variables_dropdown('any');
/** The child's latest: the last one of the actor itself, else the last one of all. */
const newest = () => variables().length - 1;

const variable = (name: string) => project_menu(name, 'variable', variables, newest);

/** In the toolbox an empty menu says what belongs there. */
function variables_or_word(this: FieldDropdown) {
  return provider().get_variables_dropdown('any', this.source_block?.is_in_flyout);
}

export const variable_blocks = blocks_of('VARIABLES_HUE', {
  variables_get: reporter(ANYTHING, '%1', project_menu('VAR', 'variable', variables_or_word, newest)),
  variables_set: statement('VARIABLES_SET', variable('VAR'), value('VALUE', ANYTHING, number_shadow(0))),
  change_variable: statement(
    'CHANGE_VARIABLE',
    variable('valname'),
    menu('method', increase_or_decrease),
    value('n', ANYTHING, number_shadow(1)),
  ),
  show_hide_variable: statement('SHOW_HIDE_VARIABLE', menu('FUNC', show_or_hide), variable('VAR')),

  // Of older projects; the toolbox offers them no more.
  hide_variable: statement('%{BKY_HIDE} %{BKY_VARIABLE} %1', project_menu('valname', 'variable', variables)),
  show_variable: statement('%{BKY_SHOW} %{BKY_VARIABLE} %1', project_menu('valname', 'variable', variables)),
});
