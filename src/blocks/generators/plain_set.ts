/** A second, smaller set of JavaScript converters, which writes plain calls without "Velmora." and "Tavlon.". */
import { list_converters, list_name, variable, variable_converters } from './categories/variables.ts';
import {
  type BlockReader,
  bare_call,
  type ConverterTable,
  calls,
  EMPTY_TEXT,
  input,
  quoted_field,
  type Row,
  register_converters,
  word_for,
} from './converter_table.ts';
import { type JavaScriptGenerator, js } from './javascript_generator.ts';
import { join_args, prefix_lines, quote_plain } from './text_builders.ts';

const with_body = (name: string, args: string[], body: string) =>
  `${name}(${join_args([...args, `function() {\n${body}}`])});\n`;

const plain = calls((name, args) => `${name}(${join_args(args)});\n`);
const around = calls((name, args, read) => with_body(name, args, read.body()));
const atomic_call = calls((name, args, read) => read.atom(`${name}(${join_args(args)})`));

const above = (name: string) => ({
  js(read: BlockReader) {
    const chain = read.generator.chain_to_code(read.block);
    return with_body(name, [], chain && prefix_lines(chain, '  '));
  },
  includes_chain: true as const,
});

const text_literal: Row = (read) => read.atom(read.generator.quote(read.field('TEXT')));

const number_literal =
  (name: string): Row =>
  (read) => {
    const text = read.field(name);
    return read.atom(text.trim() && !Number.isNaN(Number(text)) ? text : read.generator.quote(text));
  };

const binary = (read: BlockReader, sign: string, order: number, empty: string, [a, b] = ['A', 'B']) =>
  [`${read.input(a, empty, order)} ${sign} ${read.input(b, empty, order)}`, order] as [string, number];

const message = input('message', EMPTY_TEXT);
const member = (read: BlockReader, name: string, empty = EMPTY_TEXT) => read.input(name, empty, js.ORDER_MEMBER);
const comparison = word_for('OP', { EQ: '===', NEQ: '!=', LT: '<', LTE: '<=', GT: '>', GTE: '>=' });
const arithmetic = word_for('OP', { ADD: '+', MINUS: '-', MULTIPLY: '*', DIVIDE: '/' });
const number = (read: BlockReader) => read.input('NUM', 0, js.ORDER_NONE);

const math_function = word_for('OP', {
  ROOT: 'Math.sqrt(',
  ABS: 'Math.abs(',
  NEG: '-(',
  LN: 'Math.log(',
  LOG10: 'Math.log10(',
  EXP: 'Math.exp(',
  POW10: 'Math.pow(10, ',
  ROUND: 'Math.round(',
  ROUNDUP: 'Math.ceil(',
  ROUNDDOWN: 'Math.floor(',
});
const math: Row = (read) => read.call(`${math_function(read)}${number(read)})`);

export const plain_converters: ConverterTable = {
  logic_empty: (read) => read.atom('false'),
  math_number: number_literal('NUM'),
  default_value: number_literal('TEXT'),
  text: text_literal,
  multiline_text: text_literal,

  start_on_click: above('when_start'),
  start_on_click_2: around('when_start'),
  on_running_group_activated: above('when_switch_to_current_screen'),
  self_listen: around('when_get_signal', message),
  self_broadcast: plain('send_signal', message),
  self_broadcast_and_wait: plain('send_signal_and_wait', message),
  when: around('when ', input('condition', 'false')),
  terminate: plain('terminate'),

  repeat_forever: (read) => `while(true) {\n${read.body()}}\n`,
  repeat_n_times: (read) => `for (let i = 0; i < ${read.input('times')}; i++) {\n${read.body()}}\n`,
  repeat_forever_until: (read) => `while(!${read.input('condition')}) {\n${read.body()}}\n`,
  break: () => 'break;\n',
  warp: around('warp'),
  wait: plain('wait_for_sec', input('time')),
  wait_until: plain('wait_until', input('condition')),
  destruct: plain('destruct'),
  controls_if(read) {
    const branches = read
      .numbered('IF')
      .map((name, index) => `if (${read.input(name, 'false')}) {\n${read.body(`DO${index}`)}}`);
    if (read.block.get_input('ELSE')) branches.push(`{\n${read.body('ELSE')}}`);
    return `${branches.join(' else ')}\n`;
  },

  get_time: atomic_call('value_of_current_time', quoted_field('op')),
  get_timer: atomic_call('value_of_timer'),
  reset_timer: plain('reset_timer'),

  math_arithmetic(read) {
    if (read.field('OP') === 'POWER') return bare_call('Math.pow', input('A', 0), input('B', 0))(read);
    const sign = arithmetic(read);
    return binary(read, sign, '+-'.includes(sign) ? js.ORDER_ADDITION : js.ORDER_MULTIPLICATIVE, '0');
  },
  math_modulo: (read) => binary(read, '%', js.ORDER_MODULUS, '0', ['DIVIDEND', 'DIVISOR']),
  math_single: math,
  math_round: math,
  // Blocks speak of degrees.
  math_trig(read) {
    const name = `Math.${read.field('OP').toLowerCase()}`;
    return name.startsWith('Math.a')
      ? [`${name}(${number(read)}) / Math.PI * 180`, js.ORDER_MULTIPLICATIVE]
      : read.call(`${name}(${read.input('NUM', 0, js.ORDER_MULTIPLICATIVE)} / 180 * Math.PI)`);
  },
  math_number_property: bare_call('check_property', input('NUMBER_TO_CHECK', 0), quoted_field('PROPERTY')),

  logic_negate: (read) => [`!${read.input('BOOL', 'false', js.ORDER_LOGICAL_NOT)}`, js.ORDER_LOGICAL_NOT],
  logic_boolean: (read) => read.atom(String(read.field('BOOL') === 'TRUE')),
  logic_compare(read) {
    const sign = comparison(read);
    return binary(read, sign, sign === '===' || sign === '!=' ? js.ORDER_EQUALITY : js.ORDER_RELATIONAL, '0');
  },
  logic_operation: (read) =>
    read.field('OP') === 'AND'
      ? binary(read, '&&', js.ORDER_LOGICAL_AND, 'false')
      : binary(read, '||', js.ORDER_LOGICAL_OR, 'false'),

  text_select: (read) =>
    read.atom(
      `${member(read, 'string')}.slice(${member(read, 'char_start_index', '')} - 1, ${member(read, 'char_end_index', '')})`,
    ),
  text_length: (read) => read.atom(`${member(read, 'VALUE')}.length`),
  text_contain: (read) => read.call(`${member(read, 'TEXT1')}.includes(${member(read, 'TEXT2')})`),
  text_split: (read) => read.call(`${member(read, 'TEXT_TO_SPLIT')}.split(${member(read, 'SPLIT_TEXT')})`),
  text_join(read) {
    const names = read.numbered('ADD');
    const as_text = (name: string, empty: string) => `String(${read.input(name, empty, js.ORDER_NONE)})`;
    if (names.length === 0) return read.atom(EMPTY_TEXT);
    if (names.length === 1) return read.call(as_text('ADD0', ''));
    if (names.length === 2) return [names.map((name) => as_text(name, EMPTY_TEXT)).join(' + '), js.ORDER_ADDITION];
    return read.call(`[${names.map((name) => read.input(name, EMPTY_TEXT, js.ORDER_COMMA)).join(',')}].join('')`);
  },
};

export function load_basic_block_js_generators(generator: JavaScriptGenerator) {
  register_converters(generator, plain_converters);
}

export function load_js_generators_tell(generator: JavaScriptGenerator, actors: () => [name: string, id: string][]) {
  const told = (read: BlockReader) => quote_plain(actors().find(([, id]) => id === read.field('sprite'))?.[0] ?? '?');
  register_converters(generator, {
    tell: around('call_events_of', told),
    sync_tell: around('call_sync_events_of', told),
  });
}

export function load_js_generators_data(generator: JavaScriptGenerator) {
  register_converters(generator, {
    ...variable_converters,
    ...list_converters,
    show_hide_variable: plain('{FUNC}_variable', (read) => variable(read)),
    show_hide_list: plain('{FUNC}_list', list_name),
  });
}
