import { type Block, I, type Workspace } from '#plyk';
import { prefix_lines } from './text_builders.ts';

/** An expression and the order of its outermost operator; a lower order binds tighter. */
export type Expression = [text: string, order: number];

/** Statements, each ending in a line break, or an expression. Nothing counts as the empty text. */
export type Converter = (block: Block) => string | Expression | undefined;

/** The orders that both languages have. */
type Orders = Record<
  `ORDER_${
    | 'ATOMIC'
    | 'MEMBER'
    | 'FUNCTION_CALL'
    | 'EXPONENTIATION'
    | 'UNARY_SIGN'
    | 'MULTIPLICATIVE'
    | 'RELATIONAL'
    | 'EQUALITY'
    | 'LOGICAL_NOT'
    | 'LOGICAL_AND'
    | 'LOGICAL_OR'
    | 'NONE'}`,
  number
>;

/** Pairs of outer and inner order that need no parentheses, although their numbers ask for them. */
const ORDER_OVERRIDES: [outer: keyof Orders, inner: keyof Orders][] = [
  ['ORDER_FUNCTION_CALL', 'ORDER_MEMBER'],
  ['ORDER_FUNCTION_CALL', 'ORDER_FUNCTION_CALL'],
  ['ORDER_MEMBER', 'ORDER_MEMBER'],
  ['ORDER_MEMBER', 'ORDER_FUNCTION_CALL'],
  ['ORDER_LOGICAL_NOT', 'ORDER_LOGICAL_NOT'],
  ['ORDER_LOGICAL_AND', 'ORDER_LOGICAL_AND'],
  ['ORDER_LOGICAL_OR', 'ORDER_LOGICAL_OR'],
];

const text_of = (code: string | Expression) => (typeof code === 'string' ? code : code[0]);

/** Writes blocks as text of one language, by one converter per block type. The text is read, never run. */
export abstract class Generator {
  abstract readonly name_: string;
  abstract readonly language: 'js' | 'py';
  abstract readonly orders: Orders;
  abstract readonly INDENT: string;
  private readonly block_convertors = new Map<string, { convert: Converter; includes_chain: boolean }>();

  /** A string literal. */
  abstract quote(text: string): string;
  abstract add_comment_prefix(text: string): string;
  /** A value that lies alone on the workspace, as a line. */
  protected abstract scrub_naked_value(text: string): string;

  protected finish(code: string) {
    return code;
  }

  /** Replaces the type's earlier converter. `includes_chain` is for hats that write the blocks below them themselves. */
  register(type: string, convert: Converter, includes_chain = false) {
    this.block_convertors.set(type, { convert, includes_chain });
  }

  has_converter(type: string) {
    return this.block_convertors.has(type);
  }

  /** All scripts, from top to bottom. Throws when a block's type has no converter. */
  workspace_to_code(workspace: Pick<Workspace, 'get_top_blocks'>): string {
    const scripts = workspace.get_top_blocks(true).flatMap((block) => {
      const text = text_of(this.block_to_code(block));
      if (!text) return [];
      return block.output_connection ? this.scrub_naked_value(text) : text;
    });
    return this.finish(scripts.join('\n'))
      .replace(/^\s*\n/, '')
      .replace(/\n\s+$/, '\n')
      .replace(/(?<![ \t])[ \t]+\n/g, '\n');
  }

  /** A block with its comments and the blocks below it. A loop, since scripts can be thousands of blocks long. */
  block_to_code(first: Block | null): string | Expression {
    let text = '';
    for (let block = first; block; block = block.get_next_block()) {
      if (block.disabled) continue;
      const converter = this.block_convertors.get(block.type);
      if (!converter) {
        throw new Error(`Language ${this.name_} does not know how to generate code for block type ${block.type}.`);
      }
      const code = converter.convert(block) ?? '';
      if (typeof code !== 'string' && !Array.isArray(code)) throw new Error(`Invalid code generated: ${code}`);
      text += this.block_comment_to_code(block) + text_of(code);
      if (converter.includes_chain) return text;
      if (typeof code === 'string') continue;
      if (block.output_connection) return [text, code[1]];
      console.warn(`Expecting string from statement block ${block.type}.`);
    }
    return text;
  }

  /** What is plugged into a value input, in parentheses where `outer` binds at least as tightly. */
  value_to_code(block: Block, input_name: string, outer: number): string {
    const code = this.block_to_code(block.get_input_target_block(input_name));
    const [line, inner] = typeof code === 'string' ? [code, this.orders.ORDER_ATOMIC] : code;
    // Some values end like a statement.
    const text = line.replace(/;?\n$/, '');
    return text && this.needs_parentheses(outer, inner) ? `(${text})` : text;
  }

  private needs_parentheses(outer: number, inner: number) {
    const [outer_class, inner_class] = [Math.floor(outer), Math.floor(inner)];
    if (outer_class > inner_class) return false;
    const { ORDER_ATOMIC, ORDER_NONE } = this.orders;
    if (outer_class === inner_class && (outer_class === ORDER_ATOMIC || outer_class === ORDER_NONE)) return false;
    return !ORDER_OVERRIDES.some((pair) => this.orders[pair[0]] === outer && this.orders[pair[1]] === inner);
  }

  /** The blocks in a statement input, indented. */
  statement_to_code(block: Block, input_name: string): string {
    const text = text_of(this.block_to_code(block.get_input_target_block(input_name)));
    return text && prefix_lines(text, this.INDENT);
  }

  /** The blocks below a hat, not indented. */
  chain_to_code(hat: Block): string {
    return text_of(this.block_to_code(hat.get_next_block()));
  }

  /** The comments of values stand above their statement, after its own. */
  private block_comment_to_code(block: Block): string {
    if (block.output_connection?.target_connection) return '';
    const values = block.inputList.flatMap(({ type, connection }) =>
      type === I.InputType.VALUE ? (connection?.targetBlock()?.get_descendants(true) ?? []) : [],
    );
    return [block, ...values]
      .map((one) => one.get_comment_text())
      .map((comment) => (comment ? this.add_comment_prefix(`${comment}\n`) : ''))
      .join('');
  }
}
