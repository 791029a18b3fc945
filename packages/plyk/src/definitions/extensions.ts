/** Members and steps that several block definitions share; definitions name them. */
import type { Block } from '../model/block.ts';

type Members = object & ThisType<Block>;

/** Copies members onto a block. Several may bring `onchange`: all of them are called. */
export function add_members(block: Block, members: Members) {
  for (const [key, added] of Object.entries(members)) {
    if (key === 'init') continue;
    const earlier = block.onchange;
    if (key === 'onchange' && earlier) {
      block.onchange = function (event) {
        earlier.call(this, event);
        (added as typeof earlier).call(this, event);
      };
    } else {
      (block as unknown as Record<string, unknown>)[key] = added;
    }
  }
}

type Extension = (block: Block) => void;

export class Extensions {
  private readonly by_name = new Map<string, Extension>();

  /** A step that runs on each new block that names it. */
  register(name: string, extension: (this: Block) => void) {
    this.by_name.set(name, (block) => extension.call(block));
  }

  register_mixin(name: string, members: Members) {
    this.by_name.set(name, (block) => add_members(block, members));
  }

  /** A mixin with `mutationToDom` (writes what changes the shape) and `domToMutation` (takes it). */
  register_mutator(name: string, members: Members) {
    this.register_mixin(name, members);
  }

  apply(name: string, block: Block) {
    const extension = this.by_name.get(name);
    if (!extension) throw new Error(`Unknown extension "${name}" of block type "${block.type}"`);
    extension(block);
  }
}

export const extensions = new Extensions();
