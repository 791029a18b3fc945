/** Converters for the block types that their categories leave without one, so that the panel can show every script. */
import { tap_name } from '#blocks/generators/categories/events.ts';
import { variable } from '#blocks/generators/categories/variables.ts';
import {
  type BlockReader,
  type ConverterTable,
  EMPTY_TEXT,
  field,
  hat,
  input,
  quoted,
  quoted_field,
  type Row,
  reporter,
  statement,
  type Text,
  with_callback,
  word_for,
} from '#blocks/generators/converter_table.ts';
import type { Expression } from '#blocks/generators/generator.ts';
import { actor, sound_name, to_identifier } from '#blocks/generators/project_names.ts';
import { PythonGenerator, py } from '#blocks/generators/python_generator.ts';
import { join_args, python_def, quote_plain } from '#blocks/generators/text_builders.ts';
import { cloud_list } from '#features/cloud_variables/cloud_converters.ts';
import { physics_call } from '#features/physics/physics_converters.ts';

/** Some values have several lines. */
const value = (read: BlockReader, name: string, empty: string | number, order = read.orders.ORDER_NONE) =>
  read.input(name, empty, order).replaceAll('\n', '');

// Numbers

const ARITHMETIC: Record<string, [sign: string, order: number]> = {
  MINUS: ['-', py.ORDER_ADDITIVE],
  MULTIPLY: ['*', py.ORDER_MULTIPLICATIVE],
  DIVIDE: ['/', py.ORDER_MULTIPLICATIVE],
  POWER: ['**', py.ORDER_EXPONENTIATION],
};

function arithmetic(read: BlockReader): Expression {
  const [sign, order] = ARITHMETIC[read.field('OP')] ?? ['+', py.ORDER_ADDITIVE];
  const left = value(read, 'A', 0, order);
  // -2 ** 2 is -4.
  return [`${sign === '**' && left.startsWith('-') ? `(${left})` : left} ${sign} ${value(read, 'B', 0, order)}`, order];
}

const math_formula = word_for('OP', {
  ROOT: 'math.sqrt(x)',
  ABS: 'abs(x)',
  NEG: '-(x)',
  LN: 'math.log(x)',
  LOG10: 'math.log10(x)',
  EXP: 'math.exp(x)',
  POW10: 'math.pow(10, x)',
  ROUND: 'round(x)',
  ROUNDUP: 'math.ceil(x)',
  ROUNDDOWN: 'math.floor(x)',
  SIN: 'math.sin(math.radians(x))',
  COS: 'math.cos(math.radians(x))',
  TAN: 'math.tan(math.radians(x))',
  ASIN: 'math.degrees(math.asin(x))',
  ACOS: 'math.degrees(math.acos(x))',
  ATAN: 'math.degrees(math.atan(x))',
});

const math: Row = (read) => {
  const formula = math_formula(read);
  if (formula.includes('math.') && read.generator instanceof PythonGenerator) {
    read.generator.set_definition('import math');
  }
  const text = formula.replace(/\bx\b/, () => value(read, 'NUM', 0));
  return formula.startsWith('-') ? [text, py.ORDER_UNARY_SIGN] : read.call(text);
};

/** Some number fields take any text. */
const number: Row = (read) => {
  const text = read.field('NUM', '0');
  const parsed = text.trim() ? Number(text) : Number.NaN;
  if (Number.isNaN(parsed)) return read.atom(read.generator.quote(text));
  return read.atom(String(parsed).replace('Infinity', 'float("inf")'));
};

/** A block that only wraps a value. */
const wrapped: Row = (read) => read.generator.block_to_code(read.block.get_input_target_block('VALUE'));

// Functions

const function_name = (read: BlockReader) => to_identifier(read.field('NAME'));
const parameter: Row = (read) => read.atom(to_identifier(read.field('param_name')));
const listed = (read: BlockReader, prefix: string) => read.numbered(prefix).map((name) => value(read, name, 0));
const function_call = (read: BlockReader) => `${function_name(read)}(${join_args(listed(read, 'ARG'))})`;
const line = (read: BlockReader, text: string) => `${text}${read.pick(';', '')}\n`;

// Menus that stand in inputs

const shown = (name: string): Text => quoted((read) => read.block.get_field(name)?.get_text() ?? '');
const chosen =
  (text: Text): Row =>
  (read) =>
    read.atom(text(read));
const chosen_sound = chosen((read) => quote_plain(sound_name(read.field('sound_id'))));
const chosen_music = chosen(shown('midimusic_id'));
const music = input('midimusic', EMPTY_TEXT);

/** A `_` keeps the names of parameters apart from those of variables. */
const music_hat = (name: string, parameter_name: string, input_name: string) => ({
  js: with_callback(name, music, input(input_name, 1)),
  py: (read: BlockReader) =>
    python_def(name, [`music_ = ${music(read)}`, `${parameter_name} = ${read.input(input_name, 1)}`], read.body()),
});

export const extra_converters: ConverterTable = {
  math_number: { py: number },
  logic_empty: { py: (read) => read.atom('False') },
  logic_boolean: { py: (read) => read.atom(read.field('BOOL') === 'TRUE' ? 'True' : 'False') },
  math_arithmetic: { py: arithmetic },
  math_single: { py: math },
  math_round: { py: math },
  math_trig: { py: math },
  shadow_number: wrapped,
  shadow_text: wrapped,
  text_select: {
    py(read) {
      const start = value(read, 'char_start_index', 1, py.ORDER_ADDITIVE);
      return read.call(`${read.input('string', EMPTY_TEXT)}[${start} - 1:${value(read, 'char_end_index', 1)}]`);
    },
  },
  controls_if: {
    py(read) {
      const branches = read
        .numbered('IF')
        .map((name, index) => `if ${value(read, name, 'False')}:\n${read.body(`DO${index}`)}`);
      return branches.join('el') + (read.block.get_input('ELSE') ? `else:\n${read.body('ELSE')}` : '');
    },
  },

  variables_get: { py: (read) => read.atom(variable(read)) },
  variables_set: { py: (read) => `${variable(read)} = ${value(read, 'VALUE', 0)}\n` },
  show_variable: statement('show_variable', (read) => variable(read, 'valname')),
  hide_variable: statement('hide_variable', (read) => variable(read, 'valname')),
  cloud_lists_get: chosen(cloud_list),

  procedures_2_defnoreturn: {
    js: (read) => `function ${function_name(read)}(${join_args(listed(read, 'PARAMS'))}) {\n${read.body('STACK')}}\n`,
    py: (read) => python_def(function_name(read), listed(read, 'PARAMS'), read.body('STACK')),
  },
  procedures_2_callnoreturn: (read) => line(read, function_call(read)),
  procedures_2_callreturn: (read) => read.call(function_call(read)),
  procedures_2_return_value: (read) => line(read, `return ${value(read, 'VALUE', 0)}`),
  procedures_2_parameter: parameter,
  procedures_2_stable_parameter: parameter,
  procedures_dropdown: chosen(shown('procedure_name')),

  self_on_tap: hat(tap_name),
  on_tilt: { js: with_callback('when_tilt', field('type')) },
  self_set_role_camp: statement('set_role_camp', quoted_field('role_camp')),
  check_hidden: reporter('is_hidden', quoted(actor('actor', { __self: 'Self' }))),
  get_audios: chosen_sound,
  get_whole_audios: chosen_sound,

  get_midis: chosen_music,
  get_whole_midis: chosen_music,
  get_any_midis: chosen_music,
  get_notes: chosen(shown('note')),
  on_midimusic_play_note: music_hat('when_midi_plays_note', 'note_', 'note'),
  on_midimusic_play_columns: music_hat('when_midi_plays_column', 'column_', 'column_num'),
  play_midimusic: statement('play_midi', music),
  play_midimusic_till_end: statement('play_midi_and_wait', music),
  stop_midimusic: statement('stop_midi', music),
  set_midimusic_instrument: statement('set_midi_instrument', music, quoted_field('instrument')),
  set_midimusic_speed: statement('set_midi_speed', input('speed', 1)),
  play_midimusic_column: statement('play_midi_columns', music, input('FROM', 1), (read) => read.input('TO') || []),
  midimusic_column_tag: reporter('value_of_midi_{TYPE}', music, (read) => read.input('INDEX') || []),

  physics2_set_flexibility: physics_call('physics2_set_flexibility', input('value', 50)),
  self_set_air_friction: physics_call('set_air_friction', input('air_friction', 0)),
  self_set_static_friction: physics_call('set_static_friction', input('friction', 0)),
  self_set_gravity: physics_call('set_gravity_by_vector', input('x', 0), input('y', 0)),
  self_enable_angle_constraint: physics_call('enable_angle_constraint'),
};
