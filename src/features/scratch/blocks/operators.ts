import { look_up } from '../scratch_values.ts';
import { arithmetic, block, compare, element, holding, number } from './block_xml.ts';
import { times } from './properties.ts';
import type { Converter, Converters, SourceBlock } from './source_block.ts';

const MATH_FUNCTIONS: Record<string, [type: string, operator: string]> = {
  sqrt: ['math_single', 'ROOT'],
  abs: ['math_single', 'ABS'],
  ln: ['math_single', 'LN'],
  log: ['math_single', 'LOG10'],
  'e ^': ['math_single', 'EXP'],
  '10 ^': ['math_single', 'POW10'],
  floor: ['math_round', 'ROUNDDOWN'],
  ceiling: ['math_round', 'ROUNDUP'],
  sin: ['math_trig', 'SIN'],
  cos: ['math_trig', 'COS'],
  tan: ['math_trig', 'TAN'],
  asin: ['math_trig', 'ASIN'],
  acos: ['math_trig', 'ACOS'],
  atan: ['math_trig', 'ATAN'],
};

const calculation =
  (operator: string): Converter =>
  (b) =>
    arithmetic(b.number('NUM1'), operator, b.number('NUM2'));
const comparison =
  (operator: string): Converter =>
  (b) =>
    compare(b.value('OPERAND1'), operator, b.value('OPERAND2'));
const logic =
  (OP: string): Converter =>
  (b) =>
    block('logic_operation', { A: b.condition('OPERAND1'), OP, B: b.condition('OPERAND2') });

const DECIMAL_STEPS = 100;

/** Scratch gives decimals where one of the bounds has a decimal point. Here whole steps lead from one to the other. */
function random(source: SourceBlock) {
  const [a, b] = [source.number('FROM'), source.number('TO')];
  if (!['FROM', 'TO'].some((bound) => source.typed(bound)?.includes('.'))) return block('random', { a, b });
  const hundredths = block('random', { a: times(a, DECIMAL_STEPS), b: times(b, DECIMAL_STEPS) });
  return arithmetic(holding(hundredths), 'DIVIDE', number(DECIMAL_STEPS));
}

export const operator_converters: Converters = {
  operator_add: calculation('ADD'),
  operator_subtract: calculation('MINUS'),
  operator_multiply: calculation('MULTIPLY'),
  operator_divide: calculation('DIVIDE'),
  operator_random: random,
  operator_gt: comparison('GT'),
  operator_lt: comparison('LT'),
  operator_equals: comparison('EQ'),
  operator_and: logic('AND'),
  operator_or: logic('OR'),
  operator_not: (b) => block('logic_negate', { BOOL: b.condition('OPERAND') }),
  operator_join: (b) =>
    block('text_join', { ADD0: b.text('STRING1'), ADD1: b.text('STRING2') }, element('mutation', { items: 2 })),
  operator_letter_of: (b) =>
    block(
      'text_select_changeable',
      { STRING: b.text('STRING'), NUM0: b.number('LETTER') },
      element('mutation', { items: 1 }),
    ),
  operator_length: (b) => block('text_length', { VALUE: b.text('STRING') }),
  operator_contains: (b) => block('text_contain', { TEXT1: b.text('STRING1'), TEXT2: b.text('STRING2') }),
  operator_mod: (b) => block('math_modulo', { DIVIDEND: b.number('NUM1'), DIVISOR: b.number('NUM2') }),
  operator_round: (b) => block('math_round', { OP: 'ROUND', NUM: b.number('NUM') }),
  operator_mathop(b) {
    const found = look_up(MATH_FUNCTIONS, b.field('OPERATOR'));
    return found && block(found[0], { OP: found[1], NUM: b.number('NUM') });
  },
};
