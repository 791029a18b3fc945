/** The block definitions of the page, by type: as data, or as code that builds the block. */
import type { Block } from '../model/block.ts';
import { add_members } from './extensions.ts';

export type BlockArgument = { type: string; name?: string } & Record<string, unknown>;

/** A block definition as data. Texts may hold "%{BKY_KEY}", filled in whenever a block is made. */
export type BlockDefinition = {
  type?: string;
  /** "%1" ... place the arguments. */
  message0?: string;
  args0?: BlockArgument[];
  previousStatement?: boolean | string | string[] | null;
  nextStatement?: boolean | string | string[] | null;
  output?: boolean | string | string[] | null;
  colour?: string;
  inputsInline?: boolean;
  extensions?: string[];
  mutator?: string;
  tooltip?: string;
};

/** A definition in code; every member but `init` is copied onto the block. */
export type BlockInit = { init(this: Block): void; [member: string]: unknown } & ThisType<Block>;

export type BlockRegistry = Record<string, BlockInit>;

/** Block type -> definition. The last one written wins; it is read whenever a block is made. */
export const Blocks: BlockRegistry = Object.create(null);

/** The records are read again for each block, so extensions may still be added to them. */
export function define_blocks_with_json_array(definitions: (BlockDefinition & { type: string })[]) {
  for (const definition of definitions) {
    Blocks[definition.type] = {
      init() {
        this.jsonInit(definition);
      },
    };
  }
}

export function init_block(block: Block) {
  const definition = Blocks[block.type];
  if (!definition) throw new Error(`Unknown block type "${block.type}" (block ${block.id})`);
  add_members(block, definition);
  definition.init.call(block);
}
