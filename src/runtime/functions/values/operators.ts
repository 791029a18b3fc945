import { parse_numeric_text } from '#app/utils/texts.ts';
import { exact_arithmetic, number_of, quick_function, select_character, select_text, text_of } from '#vorn';
import type { FunctionParts, FunctionTable } from '../function_parts.ts';

/** What is no number becomes a text. */
function to_number(value: unknown) {
  const number = number_of(value);
  return Number.isNaN(number) && !Number.isNaN(value) && value !== 'NaN' ? text_of(value) : number;
}

function convert(value: unknown, type: unknown) {
  if (type === 'number') return to_number(value);
  return type === 'string' ? text_of(value) : Boolean(value);
}

export function operator_domain_functions({ vorn }: FunctionParts): FunctionTable {
  const manager = vorn.get_runtime_manager();
  return {
    math_arithmetic: quick_function(['A', 'B', 'OP'], exact_arithmetic),
    convert_type: ({ original_value, type }) => convert(original_value, type),
    text_select_changeable: ({ STRING, NUM0, NUM1 }) =>
      NUM1 === undefined ? select_character(STRING, NUM0) : select_text(STRING, NUM0, NUM1),
    /** The smaller bound and as many whole steps from there as the other allows. */
    random({ a, b }) {
      const [low, high] = [Math.min(number_of(a), number_of(b)), Math.max(number_of(a), number_of(b))];
      const steps = Math.floor(number_of(exact_arithmetic(high, low, 'MINUS')));
      return exact_arithmetic(low, Math.floor(manager.get_random_number() * (steps + 1)), 'ADD');
    },
    shadow_text: ({ VALUE }) => VALUE,
    shadow_number: ({ VALUE }) => VALUE,
    controller_shadow: ({ NUM }) => parse_numeric_text(NUM),
  };
}
