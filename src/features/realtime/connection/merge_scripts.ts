import { is_same } from '#coll';
import { type BlockDataJson, is_call, is_definition, name_of } from '#plyk';
import type { Lost } from './merge.ts';

/** A block or a note. */
const record_in = ({ blocks, comments }: BlockDataJson, id: string) => blocks[id] ?? comments[id];

/** Whether two people have the same there, wherever it lies. */
function is_alike(a: BlockDataJson, b: BlockDataJson, id: string) {
  const [one, other] = [record_in(a, id), record_in(b, id)];
  const without_place = (record: typeof one) => record && { ...record, location: undefined };
  return (
    // Most are the very same.
    (one === other || is_same(without_place(one), without_place(other))) &&
    is_same(a.connections[id] ?? {}, b.connections[id] ?? {})
  );
}

const ids_in = (versions: BlockDataJson[]) =>
  Object.keys(Object.assign({}, ...versions.flatMap(({ blocks, comments }) => [blocks, comments])));

export const are_alike = (a: BlockDataJson, b: BlockDataJson, ids = ids_in([a, b])) =>
  a === b || ids.every((id) => is_alike(a, b, id));

/** More than one value of one block, which is made again in a moment. */
function is_work(ids: string[], base: BlockDataJson, mine: BlockDataJson, kept: BlockDataJson) {
  const changed = ids.filter((id) => record_in(mine, id) && !is_alike(base, mine, id));
  return changed.length > 1 || changed.some((id) => !record_in(kept, id) || mine.comments[id]);
}

/**
 * Joins what two people have made of the scripts of one actor or scene. Each script comes as a whole from one of them, so
 * that it is as sound as it was there. Of one that both have changed, theirs stays, unless they have deleted it.
 */
export function merge_scripts(base: BlockDataJson, mine: BlockDataJson, theirs: BlockDataJson) {
  const merged: BlockDataJson = { blocks: {}, connections: {}, comments: {} };
  let lost: Lost = 'nothing';
  for (const ids of find_scripts([base, mine, theirs])) {
    const is_mine = !are_alike(base, mine, ids);
    const is_theirs = !are_alike(base, theirs, ids);
    const is_deleted = !ids.some((id) => record_in(theirs, id));
    const is_contested = is_mine && is_theirs && !is_deleted && !are_alike(mine, theirs, ids);
    const [kept, other] = is_mine && (!is_theirs || is_deleted) ? [mine, theirs] : [theirs, mine];
    if (is_contested && lost !== 'work') lost = is_work(ids, base, mine, theirs) ? 'work' : 'values';
    for (const id of ids) {
      const [block, note, children] = [kept.blocks[id], kept.comments[id], kept.connections[id]];
      const [place, first_place, other_place] = [kept, base, other].map((by) => record_in(by, id)?.location);
      // Whoever has only moved a script has not changed it.
      const has_moved = !is_contested && is_same(place, first_place) && !is_same(place, other_place);
      const moved = has_moved && other_place && { location: other_place };
      if (block) merged.blocks[id] = moved ? { ...block, ...moved } : block;
      if (note) merged.comments[id] = moved ? { ...note, ...moved } : note;
      if (children) merged.connections[id] = children;
    }
  }
  return { merged, lost };
}

/** The ids of all blocks that hang together in one of the versions, script by script. */
function find_scripts(versions: BlockDataJson[]): Iterable<string[]> {
  const scripts = new Map<string, string[]>();
  function script_of(id: string) {
    const script = scripts.get(id) ?? [id];
    scripts.set(id, script);
    return script;
  }
  function join(id: string, other: string) {
    const [one, two] = [script_of(id), script_of(other)];
    if (one === two) return;
    const [shorter, longer] = one.length < two.length ? [one, two] : [two, one];
    for (const moved of shorter) {
      longer.push(moved);
      scripts.set(moved, longer);
    }
  }
  for (const id of ids_in(versions)) script_of(id);
  for (const { connections } of versions)
    for (const [id, children] of Object.entries(connections))
      for (const child of Object.keys(children)) join(id, child);
  for (const [id, name] of functions_in(versions)) join(id, `function ${name}`);
  return new Set(scripts.values());
}

/** Definitions with other parameters, and the calls, which change with them: by id, the names that they have. */
function functions_in(versions: BlockDataJson[]): [string, string][] {
  const blocks = versions.flatMap((scripts) => Object.values(scripts.blocks));
  const changed = blocks.filter(
    (block) =>
      is_definition(block) &&
      versions.some(({ blocks }) => blocks[block.id] && blocks[block.id]?.mutation !== block.mutation),
  );
  const names = new Set(changed.map(name_of));
  const calls = blocks.filter((block) => is_call(block) && names.has(name_of(block)));
  return [...changed, ...calls].map((block) => [block.id, name_of(block)]);
}
