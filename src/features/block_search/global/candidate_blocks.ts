import { in_slices } from '#app/utils/in_slices.ts';
import type { BlockDataJson, BlockRecord } from '#plyk';
import { type BlockText, BlockTextAssembler } from './block_text_assembler.ts';
import { to_match_text } from './display_text.ts';

export type CandidateBlock = BlockText & { block_id: string; entity_id: string; text_to_be_matched: string };

/** How far the scripts of one entity have been read. */
type Progress = { data: BlockDataJson; records: BlockRecord[]; blocks: CandidateBlock[] };

/** The blocks of the stacks that a teacher hides from the class. */
function hidden_block_ids({ blocks, connections }: BlockDataJson) {
  const ids = new Set(Object.keys(blocks).filter((id) => !blocks[id]?.parent_id && blocks[id]?.visible !== 'visible'));
  for (const id of ids) for (const child of Object.keys(connections[id] ?? {})) ids.add(child);
  return ids;
}

/**
 * The texts of all blocks of a project. The document replaces an entity's scripts when they change, so each reading
 * goes through only the entities that differ, and an interrupted one goes on where it stopped.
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
    const hidden = this.leaves_out_hidden ? hidden_block_ids(data) : undefined;
    const records = Object.values(data.blocks).filter(({ id, is_shadow }) => !is_shadow && !hidden?.has(id));
    return { data, records, blocks: [] };
  }

  private *unread() {
    for (const [entity_id, { data, records, blocks }] of this.progress) {
      for (const record of records.slice(blocks.length)) {
        yield () => {
          const text = this.assembler.assemble_text(record, data);
          const text_to_be_matched = to_match_text(text.text_to_be_displayed);
          blocks.push({ ...text, text_to_be_matched, block_id: record.id, entity_id });
        };
      }
    }
  }
}
