import type { DropdownOption, FieldDropdown } from '#plyk';
import { body, head_icon_field, number, project_menu, row_end } from './building/arguments.ts';
import { blocks_of, hat_around, reporter, statement } from './building/block_table.ts';
import { BlockColor } from './building/option_icons.ts';
import { actors, actors_or_empty, option, property_options } from './building/options.ts';
import { get_block_data_provider as provider } from './building/provider_slot.ts';

/** An actor may clone itself, a scene may not. */
const originals = (): DropdownOption[] =>
  provider().get_current_entity() === provider().get_current_scene()
    ? actors_or_empty()
    : [option('SELF', '__self'), ...actors()];

function clone_properties(this: FieldDropdown) {
  return property_options(this.source_block?.get_field_value('sprite') ?? '__self', BlockColor.event);
}

export const clone_blocks = blocks_of('EVENTS_HUE', {
  start_as_a_mirror: hat_around('START_AS_A_MIRROR', head_icon_field('BLOCK_CLONE_ICON'), row_end, body),
  mirror: {
    ...statement('MIRROR', project_menu('sprite', 'actor', originals)),
    extensions: ['disable_clone_self_in_start_as_mirror'],
  },
  dispose_clone: statement('DISPOSE_CLONE'),
  get_current_clone_index: reporter('Number', 'GET_CURRENT_CLONE_INDEX'),
  get_clone_num: reporter('Number', 'GET_CLONE_NUM', project_menu('sprite', 'actor', originals)),
  get_clone_index_property: {
    ...reporter(
      ['Number', 'String'],
      'GET_CLONE_INDEX_PROPERTY',
      project_menu('sprite', 'actor', originals),
      number('index', 1, '0,,1'),
      project_menu('attribute', 'variable', clone_properties),
    ),
    extensions: ['get_property_constain'],
  },

  // Of older projects; the toolbox offers it no more.
  dispose: statement('DISPOSE'),
});
