import { Generator } from './generator.ts';
import { prefix_lines } from './text_builders.ts';

/** Python's operators, from the tightest. */
export const py = {
  ORDER_ATOMIC: 0,
  ORDER_MEMBER: 2.1,
  ORDER_FUNCTION_CALL: 2.2,
  ORDER_EXPONENTIATION: 3,
  ORDER_UNARY_SIGN: 4,
  ORDER_MULTIPLICATIVE: 5,
  ORDER_ADDITIVE: 6,
  ORDER_EQUALITY: 9,
  ORDER_RELATIONAL: 11,
  ORDER_LOGICAL_NOT: 12,
  ORDER_LOGICAL_AND: 13,
  ORDER_LOGICAL_OR: 14,
  ORDER_NONE: 99,
};

export class PythonGenerator extends Generator {
  readonly name_ = 'Python';
  readonly language = 'py';
  readonly orders = py;
  readonly INDENT = '    ';
  private definitions: Set<string>[] = [];

  /** A text that is to stand once above all code, such as an import; lower levels come first. */
  set_definition(text: string, level = 0) {
    this.definitions[level] = (this.definitions[level] ?? new Set()).add(text);
  }

  protected override finish(code: string) {
    const levels = this.definitions.flatMap((texts) => `${[...texts].join('\n')}\n\n`);
    this.definitions = [];
    return levels.join('') + code;
  }

  quote(text: string) {
    const escaped = text.replaceAll('\\', '\\\\').replaceAll('\n', '\\n');
    return escaped.includes("'") && !escaped.includes('"') ? `"${escaped}"` : `'${escaped.replaceAll("'", "\\'")}'`;
  }

  add_comment_prefix(text: string) {
    return prefix_lines(text, '# ');
  }

  protected scrub_naked_value(text: string) {
    return `${text}\n`;
  }
}
