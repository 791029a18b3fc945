import { type ConverterTable, EMPTY_TEXT, input, quoted_field, signed, statement } from '../converter_table.ts';

const steps = signed(input('steps', 0, 5));
const change_property = statement('change_color_property', quoted_field('scope'), signed(input('steps', 0)));

export const pen_converters: ConverterTable = {
  self_pen_down: statement('start_drawing'),
  self_pen_up: statement('stop_drawing'),
  clear_drawing: statement('clear_drawing'),
  image_stamp: statement('image_stamp'),
  stamp: statement('text_stamp', input('text', EMPTY_TEXT, "'Hello'"), input('size', EMPTY_TEXT, 24)),
  self_set_pen_size: statement('set_brush_size', input('size', 0, 5)),
  self_change_pen_size: statement('add_brush_size', steps),
  self_change_pen_size_2: statement('add_brush_size', steps),
  self_set_pen_color: statement('set_brush_color_to', quoted_field('color')),
  self_change_pen_color: statement('add_brush_color', steps),
  self_change_pen_shade: statement('add_brush_brightness', steps),
  self_set_pen_color_property: statement('set_color_property', quoted_field('scope'), input('val', 0)),
  self_change_pen_color_property: change_property,
  self_change_pen_color_property_2: change_property,
  set_fill_style: statement('set_fill_color', quoted_field('color')),
  pen_begin_path: statement('begin_path'),
  pen_close_path: statement('close_path'),
  set_pen_path: statement((read) => (read.field('point') === 'start_point' ? 'begin_path' : 'close_path')),
  set_layer_with_pen: statement('set_actor_layer_with_pen', quoted_field('position')),
};
