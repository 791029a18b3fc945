import { is_same } from '#coll';
import { type BlockDataJson, CALL_TYPES, PROCEDURE_BLOCK_FIELD_NAMES, PROCEDURE_BLOCK_TYPES } from '#plyk';
import { without_calls } from './function_names.ts';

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

/**
 * Joins what two people have made of the scripts of one actor or scene. Each script comes as a whole from one of them, so
 * that it is as sound as it was there. Of one that both have changed, theirs stays. The calls of
 * functions that they have deleted are off in both.
 */
export function merge_scripts(
  old: BlockDataJson,
  mine: BlockDataJson,
  theirs: BlockDataJson,
  lost_functions: ReadonlySet<string> = new Set(),
) {
  const base = without_calls(old, lost_functions);
  const merged: BlockDataJson = { blocks: {}, connections: {}, comments: {} };
  let has_conflict = false;
  for (const ids of find_scripts([base, mine, theirs], lost_functions)) {
    const are_alike = (a: BlockDataJson, b: BlockDataJson) => ids.every((id) => is_alike(a, b, id));
    const is_mine = !are_alike(base, mine);
    const is_theirs = !are_alike(base, theirs);
    const is_contested = is_mine && is_theirs && !are_alike(mine, theirs);
    has_conflict ||= is_contested;
    const [kept, other] = is_mine && !is_theirs ? [mine, theirs] : [theirs, mine];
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
  return { merged, has_conflict };
}

/** The ids of all blocks that hang together in one of the versions, script by script. */
function find_scripts(versions: BlockDataJson[], lost_functions: ReadonlySet<string>): Iterable<string[]> {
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
  for (const { blocks, connections, comments } of versions) {
    for (const id of Object.keys({ ...blocks, ...comments })) script_of(id);
    for (const [id, children] of Object.entries(connections))
      for (const child of Object.keys(children)) join(id, child);
  }
  for (const [id, name] of functions_in(versions)) if (!lost_functions.has(name)) join(id, `function ${name}`);
  return new Set(scripts.values());
}

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;

/** Definitions with another head, and the calls, which change with it: by id, the names that they have. */
function functions_in(versions: BlockDataJson[]): [string, string][] {
  const blocks = versions.flatMap((scripts) => Object.values(scripts.blocks));
  const head_in = ({ blocks }: BlockDataJson, id: string) => {
    const { fields, mutation, disabled } = blocks[id] ?? {};
    return { fields, mutation, disabled };
  };
  const changed = blocks.filter(
    ({ type, id }) =>
      type === PROCEDURE_BLOCK_TYPES.DEF &&
      versions.some((scripts) => !is_same(head_in(scripts, id), head_in(versions[0] as BlockDataJson, id))),
  );
  const names = new Set(changed.map(({ fields }) => fields[PROCEDURE_NAME]));
  const calls = blocks.filter(({ type, fields }) => CALL_TYPES.includes(type) && names.has(fields[PROCEDURE_NAME]));
  return [...changed, ...calls].map(({ id, fields }) => [id, fields[PROCEDURE_NAME] ?? '']);
}
