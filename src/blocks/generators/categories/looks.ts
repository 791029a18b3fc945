import { get_block_data_provider as provider } from '#blocks/definitions/building/provider_slot.ts';
import {
  type BlockReader,
  bare_call,
  type ConverterTable,
  EMPTY_TEXT,
  filled_inputs,
  input,
  quoted,
  quoted_number,
  type Row,
  signed,
  statement,
  statement_as_value,
  type Text,
  word_for,
} from '../converter_table.ts';
import { actor_name, option_text, style_name } from '../project_names.ts';
import { quote_plain, statement_call, title_case } from '../text_builders.ts';

const EFFECTS = ['color', 'transparency', 'brightness', 'pixelate', 'displacement', 'twist', 'gray', 'ascii'];
const effect = quoted(word_for('scope', Object.fromEntries(EFFECTS.entries())));
const language = quoted((read) => title_case(read.field('language')));
const layer_move = word_for('layer', {
  peak: 'send_layer_front',
  bottom: 'send_layer_back',
  previous_level: 'send_layer_forward',
  next_level: 'send_layer_backward',
});

const seconds = input('time', EMPTY_TEXT, 1);
const greeting = input('text', EMPTY_TEXT, "'Hi'");
const to_translate = input('text', EMPTY_TEXT, "'你好'");

const answer = (name: string, ...args: Text[]) => ({
  js: bare_call(name, ...args),
  py: statement_as_value(name, ...args),
});

/** The menu gives a bare name; a value that covers it is written as it is. */
function chosen_style(read: BlockReader) {
  const code = read.input('index');
  const is_name = !code || read.block.get_input_target_block('index')?.type === 'get_current_costume';
  return is_name ? quote_plain(code) : code;
}

function choices(read: BlockReader) {
  const given = filled_inputs('CHOICE')(read);
  return given.length > 0 ? given : read.pick([], ['1', '2']);
}

const show_or_hide_other: Row = (read) => {
  const target = quote_plain(option_text(actor_name(read.field('sprite')), provider().get_groups_current_scene()));
  const way = read.field('type', 'hide');
  return way.startsWith('grad_')
    ? statement_call(`${way.replace('grad_', '')}_for_sec`, [target, seconds(read)])
    : statement_call(way, [target]);
};

const add_size = statement('add_size', signed(input('scale', 0, 10)));
const add_to_side = statement('add_{type}', signed(input('value', 0)));
const set_effect = statement('set_effect', effect, input('val', 0));
const add_effect = statement('add_effect', effect, signed(input('steps', 0)));

export const looks_converters: ConverterTable = {
  get_current_costume: (read) => read.atom(style_name(read.field('style_id'))),
  set_costume: statement('change_shape', chosen_style),
  set_costume_by_id: statement(
    'change_shape',
    quoted((read) => style_name(read.field('sid'))),
  ),
  set_costume_by_index: statement('change_shape_by_index', input('index', EMPTY_TEXT, 1)),
  self_prev_next_style: statement('change_shape_to_{prev_or_next}'),
  self_next_style: statement('change_shape_to_next'),

  self_appear: statement('show'),
  self_disappear: statement('hide'),
  self_gradually_show_hide: statement('{is_show}_for_sec', seconds),
  self_gradually_appear: statement('show_for_sec', seconds),
  self_gradually_disappear: statement('hide_for_sec', seconds),
  set_entity_show_hide: show_or_hide_other,

  create_stage_dialog: statement('send_dialog', greeting),
  show_stage_dialog: statement('send_dialog', greeting),
  self_dialog: statement('print_{type}_for_sec', greeting, input('time', EMPTY_TEXT, 2)),
  self_dialog_wait: statement('print_{type}', input('text', EMPTY_TEXT)),
  self_ask: statement('print_ask', input('text', EMPTY_TEXT, "'你的名字是？'")),
  get_answer: answer('get_answer'),
  ask_and_choose: statement('print_ask_choose', input('question', EMPTY_TEXT, "'1 + 1 = ?'"), choices),
  get_choice_or_index: bare_call('get_choice_or_index'),
  get_choice: bare_call('get_choice'),
  get_choice_index: answer('get_choice_index'),
  translate: statement('translate_to', to_translate, language),
  translate_result: answer('get_translate_result', to_translate, language),

  set_scale: statement('set_size', quoted_number(input('scale', 0, 100))),
  self_change_scale: add_size,
  self_change_scale_2: add_size,
  self_change_size: statement(
    word_for('type', { scale: 'add_size', width: 'add_width', height: 'add_height' }),
    input('scale', 0, 10),
  ),
  set_width_height_scale: statement('set_{type}', quoted_number(input('value', 0))),
  add_width_height_scale: add_to_side,
  add_width_height_scale_2: add_to_side,

  self_set_effect: set_effect,
  self_set_effect_2: set_effect,
  self_change_effect: add_effect,
  self_change_effect_2: add_effect,
  self_change_effect_3: add_effect,
  self_clear_effects: statement('clear_effect'),

  set_theatre_layer: statement(layer_move),
  set_top: statement('send_layer_front'),
  self_change_layer: statement('send_layer_forward_by', input('n', 0)),
  self_flip: statement(word_for('options', { 0: 'flip_horizontal', 1: 'flip_vertical' })),
};
