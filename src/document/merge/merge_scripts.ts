import { is_same } from '#coll';
import { type BlockDataJson, type BlockRecord, is_call, read_call, write_call } from '#plyk';
import type { Lost } from './merge.ts';

/** A block or a note. */
const record_in = ({ blocks, comments }: BlockDataJson, id: string) => blocks[id] ?? comments[id];

/** What changes beside a script: where it lies, and what follows from the functions that it calls. */
const beside = (record: object) =>
  'type' in record && is_call(record as BlockRecord)
    ? ['location', 'disabled', 'fields', 'mutation']
    : ['location', 'disabled'];

/** The record with those of its values that another one has. */
const with_values = <R extends object>(record: R, keys: string[], other?: R): R => ({
  ...record,
  ...Object.fromEntries(keys.map((key) => [key, other?.[key as keyof R]])),
});

/** Whether two people have the same there, but for that. */
function is_alike(a: BlockDataJson, b: BlockDataJson, id: string) {
  const [one, other] = [record_in(a, id), record_in(b, id)];
  const script_of = (record: typeof one) => record && with_values(record, beside(record));
  return (
    // Most are the very same.
    (one === other || is_same(script_of(one), script_of(other))) &&
    is_same(a.connections[id] ?? {}, b.connections[id] ?? {})
  );
}

/** The record with what only the other has changed of that. */
function follow<R extends object>(record: R, before?: R, other?: R): R {
  if (!before || !other) return record;
  const value = (one: R, key: string) => one[key as keyof R];
  const changed = beside(record).filter(
    (key) => is_same(value(record, key), value(before, key)) && !is_same(value(record, key), value(other, key)),
  );
  return changed.length === 0 ? record : with_values(record, changed, other);
}

/** The same for a block. What a call keeps of a deleted function or parameter is merged value by value. */
function follow_block(block: BlockRecord, before?: BlockRecord, other?: BlockRecord): BlockRecord {
  const followed = follow(block, before, other);
  if (!before || !other || new Set([block, before, other].map(({ mutation }) => mutation)).size < 3) return followed;
  const [own, old, others] = [read_call(block), read_call(before), read_call(other)];
  const latest = <T>(value: (note: typeof own) => T) => value(is_same(value(own), value(old)) ? others : own);
  const parameters = [...own.spare.keys(), ...others.spare.keys()];
  const spare = new Map(parameters.map((name) => [name, latest((note) => note.spare.get(name) ?? '0')]));
  return { ...followed, mutation: write_call({ ...own, was: latest(({ was }) => was), spare }) };
}

const ids_in = (versions: BlockDataJson[]) => [
  ...new Set(versions.flatMap((one) => [one.blocks, one.comments, one.connections].flatMap(Object.keys))),
];

export const are_alike = (a: BlockDataJson, b: BlockDataJson, ids = ids_in([a, b])) =>
  a === b || ids.every((id) => is_alike(a, b, id));

/** More than one value of one block, which is made again in a moment. */
function is_work(ids: string[], base: BlockDataJson, mine: BlockDataJson, kept: BlockDataJson) {
  const changed = ids.filter((id) => record_in(mine, id) && !is_alike(base, mine, id) && !is_alike(kept, mine, id));
  return changed.length > 1 || changed.some((id) => !record_in(kept, id) || mine.comments[id]);
}

type ThreeVersions = [base: BlockDataJson, mine: BlockDataJson, theirs: BlockDataJson];

/** With the notes that one of the two has written on blocks, and what one has folded: no script is to give way for these. */
function with_notes(versions: ThreeVersions): ThreeVersions {
  const notes = Object.keys(versions[1].blocks).flatMap((id) => {
    const [old, own, other] = versions.map(({ blocks }) => blocks[id]);
    if (!old || !own || !other || (own === old && other === old)) return [];
    const changed = (['comment', 'collapsed'] as const).flatMap((key) => {
      const [is_mine, is_theirs] = [own, other].map((block) => block[key] !== old[key]);
      return is_mine === is_theirs ? [] : [[key, (is_mine ? own : other)[key]]];
    });
    return changed.length > 0 ? [[id, Object.fromEntries(changed)] as const] : [];
  });
  if (notes.length === 0) return versions;
  return versions.map((one) => ({
    ...one,
    blocks: { ...one.blocks, ...Object.fromEntries(notes.map(([id, note]) => [id, { ...one.blocks[id], ...note }])) },
  })) as ThreeVersions;
}

/**
 * Joins what two people have made of the scripts of one actor or scene. Each script comes as a whole from one of them, so
 * that it is as sound as it was there. Of one that both have changed, theirs stays, unless they have deleted it.
 */
export function merge_scripts(...versions: ThreeVersions) {
  const [base, mine, theirs] = with_notes(versions);
  const merged = {
    blocks: { ...theirs.blocks },
    connections: { ...theirs.connections },
    comments: { ...theirs.comments },
  };
  let lost: Lost = 'nothing';
  for (const ids of find_changed_scripts([base, mine, theirs])) {
    const is_mine = !are_alike(base, mine, ids);
    const is_theirs = !are_alike(base, theirs, ids);
    const is_deleted = !ids.some((id) => record_in(theirs, id));
    const is_contested = is_mine && is_theirs && !is_deleted && !are_alike(mine, theirs, ids);
    const [kept, other] = is_mine && (!is_theirs || is_deleted) ? [mine, theirs] : [theirs, mine];
    if (is_contested && lost !== 'work') lost = is_work(ids, base, mine, theirs) ? 'work' : 'values';
    for (const id of ids) {
      for (const part of ['blocks', 'comments', 'connections'] as const) delete merged[part][id];
      const [block, note, children] = [kept.blocks[id], kept.comments[id], kept.connections[id]];
      // Whoever has only moved a script has not changed it.
      const moved = is_contested ? undefined : other;
      if (block) merged.blocks[id] = follow_block(block, base.blocks[id], moved?.blocks[id]);
      if (note) merged.comments[id] = follow(note, base.comments[id], moved?.comments[id]);
      if (children) merged.connections[id] = children;
    }
  }
  return { merged, lost };
}

/** The ids of all blocks that hang together in one of the versions, script by script, where these are not all the same. */
function find_changed_scripts(versions: BlockDataJson[]): string[][] {
  const [first, ...others] = versions as [BlockDataJson, ...BlockDataJson[]];
  const is_changed = (id: string) =>
    others.some((one) => record_in(one, id) !== record_in(first, id) || one.connections[id] !== first.connections[id]);
  const changed = ids_in(versions).filter(is_changed);
  if (changed.length === 0) return [];
  const neighbours = new Map<string, string[]>();
  function link(id: string, other: string) {
    for (const [from, to] of [
      [id, other],
      [other, id],
    ] as const)
      neighbours.set(from, [...(neighbours.get(from) ?? []), to]);
  }
  for (const { connections } of versions)
    for (const [id, children] of Object.entries(connections))
      for (const child of Object.keys(children)) link(id, child);
  const seen = new Set<string>();
  return changed.flatMap((start) => {
    if (seen.has(start)) return [];
    const script = new Set([start]);
    // The set grows while it is walked.
    for (const id of script) for (const next of neighbours.get(id) ?? []) script.add(next);
    for (const id of script) seen.add(id);
    return [[...script]];
  });
}
