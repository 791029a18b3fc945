import { Generator } from './generator.ts';
import { prefix_lines, quote_plain } from './text_builders.ts';

/** JavaScript's operators, from the tightest. */
export const js = {
  ORDER_ATOMIC: 0,
  ORDER_MEMBER: 2.1,
  ORDER_FUNCTION_CALL: 2.2,
  ORDER_UNARY_SIGN: 3.1,
  ORDER_LOGICAL_NOT: 3.2,
  ORDER_EXPONENTIATION: 4,
  ORDER_MULTIPLICATIVE: 5.1,
  ORDER_MODULUS: 5.2,
  ORDER_ADDITION: 6,
  ORDER_RELATIONAL: 8,
  ORDER_EQUALITY: 9,
  ORDER_LOGICAL_AND: 13,
  ORDER_LOGICAL_OR: 14,
  ORDER_ASSIGNMENT: 16,
  ORDER_COMMA: 18,
  ORDER_NONE: 99,
};

export class JavaScriptGenerator extends Generator {
  readonly name_ = 'JavaScript';
  readonly language = 'js';
  readonly orders = js;
  readonly INDENT = '  ';

  quote(text: string) {
    return quote_plain(text);
  }

  add_comment_prefix(text: string) {
    return prefix_lines(text, '// ');
  }

  /** Some values end like a statement already. */
  protected scrub_naked_value(text: string) {
    return `${text.replace(/;?\n$/, '')};\n`;
  }
}
