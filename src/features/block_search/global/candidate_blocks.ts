import { in_slices } from '#app/utils/in_slices.ts';
import type { BlockDataJson, BlockRecord } from '#plyk';
import { type BlockText, BlockTextAssembler } from './block_text_assembler.ts';
import { to_match_text } from './display_text.ts';

export type CandidateBlock = BlockText & { block_id: string; entity_id: string; text_to_be_matched: string };

/** How far the scripts of one entity have been read. `unread` has the next block last. */
type Progress = { data: BlockDataJson; unread: BlockRecord[]; blocks: CandidateBlock[] };

/**
 * The texts of all blocks of a project, each script from top to bottom. The document replaces an entity's scripts when they
 * change, so each reading goes through only the entities that differ, and an interrupted one goes on where it stopped.
 */
export class CandidateBlocksManager {
  private readonly assembler: BlockTextAssembler;
  private readonly leaves_out_hidden: boolean;
  private progress = new Map<string, Progress>();
  private all: CandidateBlock[] | undefined;

  constructor(names: ReadonlyMap<string, string>, leaves_out_hidden: boolean) {
    this.assembler = new BlockTextAssembler(names);
    this.leaves_out_hidden = leaves_out_hidden;
  }

  /** The same list for as long as no script changes; nothing when interrupted. */
  async preprocess(scripts: Map<string, BlockDataJson>, signal: AbortSignal): Promise<CandidateBlock[] | undefined> {
    const before = this.progress;
    this.progress = new Map(
      [...scripts].map(([id, data]) => [
        id,
        before.get(id)?.data === data ? (before.get(id) as Progress) : this.begin(data),
      ]),
    );
    if (before.size !== scripts.size || [...before].some(([id, one]) => this.progress.get(id) !== one)) {
      this.all = undefined;
    }
    if (!(await in_slices(this.unread(), (read) => read(), signal))) return undefined;
    this.all ??= [...this.progress.values()].flatMap(({ blocks }) => blocks);
    return this.all;
  }

  dispose() {
    this.assembler.dispose();
  }

  private begin(data: BlockDataJson): Progress {
    // Works that are shared since long ago do not always say of a block what it hangs on.
    const hanging = new Set(Object.values(data.connections).flatMap(Object.keys));
    const scripts = Object.values(data.blocks).filter(
      // A teacher hides whole stacks from the class.
      ({ id, visible }) => !hanging.has(id) && !(this.leaves_out_hidden && visible !== 'visible'),
    );
    const unread = scripts.sort(({ location: [x, y] }, { location: [left, top] }) => top - y || left - x);
    return { data, unread, blocks: [] };
  }

  private *unread() {
    for (const [entity_id, { data, unread, blocks }] of this.progress) {
      for (let record = unread.at(-1); record; record = unread.at(-1)) {
        const next = record;
        yield () => {
          unread.pop();
          const inside = this.assembler.children_of(next, data).filter(({ is_shadow }) => !is_shadow);
          unread.push(...inside.toReversed());
          const text = this.assembler.assemble_text(next, data);
          const text_to_be_matched = to_match_text(text.text_to_be_displayed);
          blocks.push({ ...text, text_to_be_matched, block_id: next.id, entity_id });
        };
      }
    }
  }
}
