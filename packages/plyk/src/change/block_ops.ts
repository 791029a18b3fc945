/** Differences of scripts as json1 operations on the stored scripts (`BlockDataJson`), one path each. */
import { type Doc, insertOp, type JSONOpList, type Path, removeOp, replaceOp } from 'ot-json1';
import type { BlockDataJson } from '../stored/block_data.ts';
import type { BlockEntries } from '../stored/build.ts';
import { entry_in } from '../stored/record.ts';
import type { Patch } from './change.ts';

export type BlockOp = JSONOpList;

/**
 * What brings the stored scripts to the state after a change. Only what the change touched is written, and each
 * operation fits the scripts as they are now: a co-editor may have changed them meanwhile.
 */
export function ops_of_blocks({ blocks }: Pick<Patch, 'blocks'>, stored: BlockDataJson): BlockOp[] {
  const ops: BlockOp[] = [];
  for (const [id, { before, after }] of blocks) {
    write_change(ops, ['blocks', id], before?.record, after?.record, stored.blocks[id]);
  }
  for (const [id, { before, after }] of blocks) {
    write_change(ops, ['connections', id], before?.children, after?.children, stored.connections[id]);
  }
  return ops;
}

export function ops_of_comments({ comments }: Patch, stored: BlockDataJson): BlockOp[] {
  const ops: BlockOp[] = [];
  for (const [id, { before, after }] of comments) {
    write_change(ops, ['comments', id], before, after, stored.comments[id]);
  }
  return ops;
}

/** What gives stored scripts these blocks, by id; undefined: takes them away. */
export function ops_of_entries(entries: BlockEntries, stored: BlockDataJson): BlockOp[] {
  const blocks = [...entries].map(([id, after]) => [id, { before: entry_in(stored, id), after }] as const);
  return ops_of_blocks({ blocks: new Map(blocks) }, stored);
}

const is_record = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Ids may be any words, "constructor" among them. */
const own_value = (record: Record<string, unknown>, key: string) =>
  Object.hasOwn(record, key) ? record[key] : undefined;

/** Equality of stored values, which are small: texts, numbers, short lists. */
const is_equal = (a: unknown, b: unknown) => a === b || JSON.stringify(a) === JSON.stringify(b);

function write_change(ops: BlockOp[], path: Path, before: unknown, after: unknown, stored: unknown) {
  if (is_equal(before, after) || is_equal(stored, after)) return;
  if (is_record(after) && is_record(stored)) {
    const earlier = is_record(before) ? before : stored;
    for (const key of new Set([...Object.keys(earlier), ...Object.keys(after)])) {
      write_change(ops, [...path, key], own_value(earlier, key), own_value(after, key), own_value(stored, key));
    }
  } else if (after === undefined) {
    ops.push(removeOp(path) as BlockOp);
  } else if (stored === undefined) {
    ops.push(insertOp(path, after as Doc) as BlockOp);
  } else {
    ops.push(replaceOp(path, stored as Doc, after as Doc) as BlockOp);
  }
}
