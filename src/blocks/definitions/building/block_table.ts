/**
 * The language in which the categories are written down: a table of blocks, each with its message, its arguments in
 * the order of the message's slots, and what stands in its inputs when it is taken from the toolbox.
 *
 *     wait: statement('WAIT_SECS', number('time', 1, '0')),
 */
import type { ReferenceKind } from '#document/references/entity_reference_fields.ts';
import type { BlockArgument, BlockDefinition } from '#plyk';
import type { Layout } from './changing_inputs.ts';

/** What is special about a menu. */
export type MenuRecord = {
  /** The project's things that it offers. */
  names?: ReferenceKind[];
  /** It is chosen on an image of keys. */
  picker?: 'keyboard' | 'note' | 'piano';
};

/** `toolbox` is XML: what the input holds when the block comes from the toolbox. */
export type Argument = BlockArgument & { toolbox?: string; menu?: MenuRecord };

export type TableBlock = BlockDefinition & {
  /** XML inside the block when it comes from the toolbox. Texts may hold "%{BKY_KEY}". */
  toolbox: string;
  /** By the names of their fields. */
  menus?: Record<string, MenuRecord>;
  /** Its category counts it as its own, but does not offer it. */
  is_unlisted?: true;
  /** The inputs, where they depend on what was chosen on the block. */
  layout?: Layout;
  /** What else the block can do. */
  members?: object;
};

export type BlockTable = Record<string, TableBlock>;

/** Blocks of one category: the table's keys are their types. A block may have a colour of its own. */
export const blocks_of = (colour_key: string, table: BlockTable): BlockTable =>
  Object.fromEntries(
    Object.entries(table).map(([type, block]) => [type, { colour: `%{BKY_${colour_key}}`, ...block, type }]),
  );

/** `message` is the key of a text, or a text of slots alone ("%1"). */
function block(message: string, args: Argument[]): TableBlock {
  return {
    message0: message === '' || message.startsWith('%') ? message : `%{BKY_${message}}`,
    args0: args.map(({ toolbox, menu, ...argument }) => argument),
    menus: Object.fromEntries(args.flatMap(({ name = '', menu }) => (menu ? [[name, menu]] : []))),
    inputsInline: true,
    toolbox: args.map(({ toolbox = '' }) => toolbox).join(''),
  };
}

export const statement = (message: string, ...args: Argument[]): TableBlock => ({
  ...block(message, args),
  previousStatement: true,
  nextStatement: true,
});

/** A statement below which nothing fits. */
export const cap = (message: string, ...args: Argument[]): TableBlock => ({
  ...block(message, args),
  previousStatement: true,
});

/** Opens a script that hangs below it. */
export const hat = (message: string, ...args: Argument[]): TableBlock => ({
  ...block(message, args),
  nextStatement: true,
});

/** Opens a script that stands inside it. */
export const hat_around = (message: string, ...args: Argument[]): TableBlock => block(message, args);

/** A value; `output` names its types. */
export const reporter = (output: string | string[] | true, message: string, ...args: Argument[]): TableBlock => ({
  ...block(message, args),
  output,
});
