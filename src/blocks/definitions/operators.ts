/*
 * Builds the reporters for logic, arithmetic and texts as three groups, each with its own colour
 * key, and merges them into one table. Simple blocks are a message with arguments. Two work out
 * their parts from the state of the block: math_trig from the chosen function,
 * text_select_changeable from its count of items. Both also ask whether the blocks are in English,
 * as the order of words differs, while the names of the inputs stay the same.
 */
import type { Block } from '#plyk';
import {
  ANYTHING,
  condition,
  menu,
  number,
  number_shadow,
  text_shadow,
  value,
  WORDS,
  words,
} from './building/arguments.ts';
import { is_english } from './building/block_language.ts';
import { blocks_of, reporter } from './building/block_table.ts';
import { buttons, choice, growing, type InputPart, label, socket } from './building/changing_inputs.ts';
import { operators } from './building/operator_menu.ts';
import { choices } from './building/options.ts';

/**
 * The check comes from ANYTHING, so the input is not bound to numbers; only the shadow that fills
 * it at first is one, a 0.
 */
const anything = (name: string) => value(name, ANYTHING, number_shadow(0));

// sin, cos and tan take degrees and say so

const trig_functions = choices(
  ['MATH_TRIG_SIN', 'SIN'],
  ['MATH_TRIG_COS', 'COS'],
  ['MATH_TRIG_TAN', 'TAN'],
  ['MATH_TRIG_ASIN', 'ASIN'],
  ['MATH_TRIG_ACOS', 'ACOS'],
  ['MATH_TRIG_ATAN', 'ATAN'],
);

/**
 * Asks the block for its present function, so the parts must be worked out again after `OP`
 * changes.
 */
function trig_inputs(block: Block): InputPart[] {
  // ASIN, ACOS and ATAN return an angle instead of taking one, so the word for degrees is dropped.
  // The test looks at the stored value, not at the translated text: a new function whose value
  // begins with A would lose the word too. With no value yet, the word is shown.
  const degrees = block.get_field_value('OP')?.startsWith('A') ? [] : [label('MATH_DEGREES')];
  const number_socket = socket('NUM', 'Number', number_shadow(45));
  // For SIN, English gives the menu, the degrees, the number; other languages the menu, the
  // number, the degrees. For ASIN both come to the menu and the number.
  return [choice('OP', trig_functions), ...(is_english() ? [...degrees, number_socket] : [number_socket, ...degrees])];
}

// One letter of a text, or the part between two

const PART = 'OPERATORS_TEXT_SELECT_CHANGEABLE_';

/**
 * A block that has no count yet is taken to have one item, which is also where growing starts.
 */
function text_part_inputs({ itemCount_ = 1 }: Block): InputPart[] {
  // One item asks for a single letter by `NUM0`; two ask for a part, with `NUM1` as its end.
  // English puts the position before the text for a single letter and after it for a part, which
  // needs other labels; other languages put the text first in both. `STRING`, `NUM0` and `NUM1`
  // keep their names in each order, so what is plugged in still finds its input.
  const has_end = itemCount_ > 1;
  const whole = socket('STRING', WORDS, text_shadow('abc'));
  const from = socket('NUM0', 'Number', number_shadow(1));
  const to = has_end ? [label(`${PART}TO`), socket('NUM1', 'Number', number_shadow(2))] : [];
  const order =
    is_english() && !has_end
      ? [label(`${PART}START`), from, label(`${PART}FROM`), whole]
      : is_english()
        ? [label(`${PART}START_TWO`), whole, label(`${PART}FROM_TWO`), from]
        : [label(`${PART}START`), whole, label(`${PART}FROM`), from];
  // Just one button is there at a time: plus with one item, minus with two. That agrees with the
  // bounds 1 and 2 given to growing below, and the two places must be changed together.
  return [...order, ...to, label(`${PART}END`), buttons({ minus: has_end, plus: !has_end })];
}

/**
 * A key must occur in one group only, since a later spread replaces an earlier block of the same
 * name without a word. Blocks with a layout or a mutator have an empty message, as their parts
 * come from there. In math_round the default_shadow stands after the spread so that it wins over
 * one set by number. In text_join the count of 2 in the mutation must match the shadows given,
 * `ADD0` and `ADD1`.
 */
export const operator_blocks = {
  ...blocks_of('LOGIC_HUE', {
    random: reporter('Number', 'RANDOM_NUM', number('a', 0), number('b', 5)),
    divisible_by: reporter('Boolean', 'DIVISIBLE_BY', number('NUMBER_TO_CHECK', 9), number('DIVISOR', 3)),
    logic_operation: {
      ...reporter(
        'Boolean',
        '%1 %2 %3',
        condition('A'),
        menu('OP', choices(['LOGIC_OPERATION_AND', 'AND'], ['LOGIC_OPERATION_OR', 'OR'])),
        condition('B'),
      ),
      extensions: ['logic_op_tooltip'],
    },
    calculate: reporter('Number', 'CALCULATE', words('input', '1+2')),
    logic_compare: {
      ...reporter(
        'Boolean',
        '%1 %2 %3',
        anything('A'),
        operators('EQ', 'NEQ', 'LT', 'LTE', 'GT', 'GTE'),
        anything('B'),
      ),
      extensions: ['replace_dropdown_text'],
    },
    logic_boolean: reporter(
      'Boolean',
      '%1',
      menu('BOOL', choices(['LOGIC_BOOLEAN_TRUE', 'TRUE'], ['LOGIC_BOOLEAN_FALSE', 'FALSE'])),
    ),
    logic_negate: reporter('Boolean', 'LOGIC_NEGATE_TITLE', condition('BOOL')),
    convert_type: reporter(
      WORDS,
      'CONVERT_TYPE',
      words('original_value', '123', ANYTHING),
      menu('type', choices(['NUMBER_TYPE', 'number'], ['STRING_TYPE', 'string'], ['BOOLEAN_TYPE', 'boolean'])),
    ),
    text_length: reporter('Number', 'TEXT_LENGTH', words('VALUE', 'abc')),
    text_select_changeable: {
      ...reporter('String', ''),
      layout: text_part_inputs,
      members: growing({ least: 1, start: 1, most: 2 }),
    },
    text_contain: reporter('Boolean', 'TEXT_CONTAIN', words('TEXT1', 'abc'), words('TEXT2', 'abc')),
    text_split: reporter('Array', 'TEXT_SPLIT', words('TEXT_TO_SPLIT', '1,2,3,4'), words('SPLIT_TEXT', ',')),

    // Of older projects; the toolbox offers it no more.
    text_select: reporter(
      'String',
      'TEXT_SELECT',
      words('string', 'abc'),
      number('char_start_index', 1),
      number('char_end_index', 2),
    ),
  }),
  ...blocks_of('MATH_HUE', {
    math_arithmetic: {
      ...reporter(
        'Number',
        '%1 %2 %3',
        anything('A'),
        operators('ADD', 'MINUS', 'MULTIPLY', 'DIVIDE', 'POWER'),
        anything('B'),
      ),
      extensions: ['math_op_tooltip', 'replace_dropdown_text'],
    },
    math_number_property: reporter(
      'Boolean',
      'MATH_NUMBER_PROPERTY',
      number('NUMBER_TO_CHECK', 0),
      menu(
        'PROPERTY',
        choices(
          ['MATH_IS_EVEN', 'EVEN'],
          ['MATH_IS_ODD', 'ODD'],
          ['MATH_IS_PRIME', 'PRIME'],
          ['MATH_IS_WHOLE', 'WHOLE'],
          ['MATH_IS_POSITIVE', 'POSITIVE'],
          ['MATH_IS_NEGATIVE', 'NEGATIVE'],
        ),
      ),
    ),
    math_single: reporter(
      'Number',
      'MATH_SINGLE',
      menu(
        'OP',
        choices(
          ['MATH_SINGLE_OP_ROOT', 'ROOT'],
          ['MATH_SINGLE_OP_ABSOLUTE', 'ABS'],
          ['-', 'NEG'],
          ['ln', 'LN'],
          ['log10', 'LOG10'],
          ['e^', 'EXP'],
          ['10^', 'POW10'],
        ),
      ),
      number('NUM', 0),
    ),
    math_modulo: reporter('Number', 'MATH_MODULO', number('DIVIDEND', 64), number('DIVISOR', 10)),
    math_trig: { ...reporter(true, ''), layout: trig_inputs },
    math_round: reporter(
      'Number',
      'MATH_ROUND',
      menu(
        'OP',
        choices(
          ['MATH_ROUND_OPERATOR_ROUND', 'ROUND'],
          ['MATH_ROUND_OPERATOR_ROUNDUP', 'ROUNDUP'],
          ['MATH_ROUND_OPERATOR_ROUNDDOWN', 'ROUNDDOWN'],
        ),
      ),
      { ...number('NUM', 3.1), default_shadow: number_shadow(0) },
    ),
  }),
  ...blocks_of('TEXTS_HUE', {
    shadow_number: reporter('Number', '%1', number('VALUE', 0)),
    shadow_text: reporter('String', '%1', words('VALUE', 'Hello', ['String'])),
    text_join: {
      ...reporter('String', ''),
      mutator: 'text_join_mutator_velmora',
      toolbox:
        '<mutation items="2"/>' +
        `<value name="ADD0">${text_shadow('ab')}</value><value name="ADD1">${text_shadow('c')}</value>`,
    },
  }),
};
