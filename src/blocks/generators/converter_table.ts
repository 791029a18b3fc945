/**
 * The language in which converters are written down: a table by block type, for both languages at once.
 *
 *     self_rotate: statement('add_rotation', input('degrees', 0, 30)),
 *     break: { js: () => 'break;\n', py: () => 'break\n' },
 */
import type { Block } from '#plyk';
import type { Expression, Generator } from './generator.ts';
import { join_args, python_body, python_def, quote_plain, reporter_call, statement_call } from './text_builders.ts';

/** What a row reads of its block, in the language being written. */
export class BlockReader {
  readonly block: Block;
  readonly generator: Generator;

  constructor(block: Block, generator: Generator) {
    this.block = block;
    this.generator = generator;
  }

  get orders() {
    return this.generator.orders;
  }

  pick<T>(js: T, py: T): T {
    return this.generator.language === 'js' ? js : py;
  }

  field(name: string, empty = ''): string {
    return this.block.get_field_value(name) || empty;
  }

  input(name: string, empty: string | number = '', order = this.orders.ORDER_FUNCTION_CALL): string {
    return this.generator.value_to_code(this.block, name, order) || String(empty);
  }

  /** The names of the inputs `prefix`0, `prefix`1 ... that the block has. */
  numbered(prefix: string): string[] {
    return this.block.inputList
      .map(({ name }) => name)
      .filter((name) => name.startsWith(prefix) && /^\d+$/.test(name.slice(prefix.length)));
  }

  body(name = 'DO'): string {
    const body = this.generator.statement_to_code(this.block, name);
    return this.pick(body, python_body(body, this.generator.INDENT));
  }

  /** An expression that binds like a call. */
  call(text: string): Expression {
    return [text, this.orders.ORDER_FUNCTION_CALL];
  }

  atom(text: string): Expression {
    return [text, this.orders.ORDER_ATOMIC];
  }
}

export type Row = (read: BlockReader) => string | Expression;

/** A language without a row has no converter. `includes_chain`: a hat's text holds the blocks below it. */
type RowsByLanguage = { js?: Row; py?: Row; includes_chain?: true };

export type ConverterTable = Record<string, Row | RowsByLanguage>;

/** `replace` off leaves the converters that the generator has. */
export function register_converters(generator: Generator, table: ConverterTable, replace = true) {
  for (const [type, entry] of Object.entries(table)) {
    const rows: RowsByLanguage = typeof entry === 'function' ? { js: entry, py: entry } : entry;
    const row = rows[generator.language];
    if (!row || (!replace && generator.has_converter(type))) continue;
    generator.register(type, (block) => row(new BlockReader(block, generator)), rows.includes_chain);
  }
}

// Names and arguments of calls

export type Text = (read: BlockReader) => string;
/** May stand for several arguments, or for none. */
type Argument = (read: BlockReader) => string | string[];

export const EMPTY_TEXT = "''";

/** The code in a value input, or else the default of the language. */
export const input =
  (name: string, js_default: string | number = '', py_default = js_default): Text =>
  (read) =>
    read.input(name, read.pick(js_default, py_default));

/** The code in those numbered inputs that have any. */
export const filled_inputs = (prefix: string) => (read: BlockReader) =>
  read
    .numbered(prefix)
    .map((name) => read.input(name))
    .filter((code) => code !== '');

export const field =
  (name: string, empty = ''): Text =>
  (read) =>
    read.field(name, empty);

export const quoted =
  (text: Text): Text =>
  (read) =>
    quote_plain(text(read));

export const quoted_field = (name: string, empty = '') => quoted(field(name, empty));

/** A typed number in quotes; what is still to be worked out stands without. */
export const quoted_number =
  (amount: Text, quote = quote_plain): Text =>
  (read) => {
    const code = amount(read);
    return /^[\d.'-]*$/.test(code) ? quote(code) : code;
  };

/** The word that a table has for a field's value; an empty field counts as the first entry. */
export const word_for =
  (name: string, words: Record<string, string>): Text =>
  (read) => {
    const value = read.field(name, Object.keys(words)[0]);
    return Object.hasOwn(words, value) ? (words[value] as string) : value;
  };

/** Whether the field holds that value, as the language writes it. */
export const is_chosen =
  (name: string, value: string, empty = ''): Text =>
  (read) =>
    read.field(name, empty) === value ? read.pick('true', 'True') : read.pick('false', 'False');

/** An amount, with a minus where the block says "decrease". */
export const signed =
  (amount: Text): Text =>
  (read) => {
    const code = amount(read);
    if (read.field('increase') !== 'decrease') return code;
    return code.startsWith('-') ? `-(${code})` : `-${code}`;
  };

// Rows

/** A call's name; "{axis}" in it is the value of the field `axis`. */
type Name = string | Text;

const read_name = (name: Name, read: BlockReader) =>
  typeof name === 'string' ? name.replace(/\{(\w+)\}/g, (_, field_name: string) => read.field(field_name)) : name(read);

/** Makes rows of one shape of call. */
export const calls =
  (write: (name: string, args: string[], read: BlockReader) => string | Expression) =>
  (name: Name, ...args: Argument[]): Row =>
  (read) =>
    write(
      read_name(name, read),
      args.flatMap((argument) => argument(read)),
      read,
    );

/** `Velmora.name(...)` on a line of its own. */
export const statement = calls((name, args) => statement_call(name, args));

/** `Tavlon.name(...)` as a value. */
export const reporter = calls((name, args, read) => read.call(reporter_call(name, args)));

/** `Velmora.name(...)` as a value. */
export const prefixed_value = calls((name, args, read) => read.call(statement_call(name, args).trimEnd()));

/** `name(...)` as a value. */
export const bare_call = calls((name, args, read) => read.call(`${name}(${join_args(args)})`));

/** The text of a statement as a value, line break included. */
export const statement_as_value = calls((name, args, read) => read.call(statement_call(name, args)));

/** `Velmora.name(..., function() { body })`. */
export const with_callback = calls((name, args, read) => statement_call(name, args, read.body()));

/** `def name():` with the body. */
export const definition = calls((name, _, read) => python_def(name, [], read.body()));

/** A script's head: a call with a callback in JavaScript, a function in Python. */
export const hat = (name: Name): RowsByLanguage => ({ js: with_callback(name), py: definition(name) });

/** No text while the field holds nothing to act on. */
export const unless_unset =
  (name: string, row: Row): Row =>
  (read) =>
    read.field(name, '?') === '?' ? '' : row(read);
