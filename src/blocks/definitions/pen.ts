/*
 * Builds the table of blocks for the pen: lines, their size and colour, stamps, fills and paths.
 * The menus for the property and the direction are made once and used by several entries, of which
 * some serve older projects, so a change to a menu reaches those too.
 */
import { colour_field, menu, number, text_shadow, value } from './building/arguments.ts';
import { blocks_of, statement } from './building/block_table.ts';
import { choices, increase_or_decrease } from './building/options.ts';

/**
 * The field is called `scope`, the same name that the effect menu of the looks blocks has.
 */
const property = menu(
  'scope',
  choices(['COLOR_VALUE', 'hue'], ['SATURATION', 'saturation'], ['BRIGHTNESS', 'brightness'], ['ALPHA', 'alpha']),
);
/**
 * Used by the blocks ending in `_2`; their older forms have no such field and keep types of their
 * own, so saved blocks still fit their definition.
 */
const increase = menu('increase', increase_or_decrease);
/** Stored is where the text's anchor lies: a text at the left ends at the actor. */
const align = choices(['CENTER_ALIGN', 'center'], ['LEFT_ALIGN', 'right'], ['RIGHT_ALIGN', 'left']);

/**
 * The input of `stamp` names no type, unlike the other inputs with a shadow, and starts with the
 * text Hello.
 */
export const pen_blocks = blocks_of('PEN_HUE', {
  self_pen_down: statement('PEN_DOWN'),
  self_pen_up: statement('PEN_UP'),
  clear_drawing: statement('CLEAR_DRAWING'),
  self_set_pen_size: statement('SELF_SET_PEN_SIZE', number('size', 5, '1,10000')),
  self_change_pen_size_2: statement('SELF_CHANGE_PEN_SIZE_2', increase, number('steps', 5)),
  self_set_pen_color: statement('SELF_SET_PEN_COLOR', colour_field('color')),
  self_set_pen_color_property: {
    ...statement('SELF_SET_PEN_COLOR_PROPERTY', property, number('val', 50, '0,360,,false', 'exceptions="360"')),
    extensions: ['set_pen_property_value'],
  },
  self_change_pen_color_property_2: statement(
    'SELF_CHANGE_PEN_COLOR_PROPERTY_2',
    property,
    increase,
    number('steps', 10),
  ),
  image_stamp: statement('IMAGE_STAMP'),
  stamp: statement(
    'STAMP',
    value('text', undefined, text_shadow('Hello')),
    number('size', 24, '1,10000'),
    menu('align', align),
  ),
  set_fill_style: statement('SET_FILL_STYLE', colour_field('color')),
  set_pen_path: statement(
    'SET_PEN_PATH',
    menu('point', choices(['START_POINT', 'start_point'], ['END_POINT', 'end_point'])),
  ),
  set_layer_with_pen: statement(
    'SET_LAYER_WITH_PEN',
    menu('position', choices(['BELOW_PEN', 'below'], ['ABOVE_PEN', 'above'])),
  ),

  // Of older projects; the toolbox offers them no more.
  self_change_pen_shade: statement('SELF_CHANGE_PEN_SHADE', number('steps', 5)),
  self_change_pen_size: statement('SELF_CHANGE_PEN_SIZE', number('steps', 5)),
  self_change_pen_color_property: statement('SELF_CHANGE_PEN_COLOR_PROPERTY', property, number('steps', 10)),
  pen_begin_path: statement('PEN_BEGIN_PATH'),
  pen_close_path: statement('PEN_CLOSE_PATH'),
});
