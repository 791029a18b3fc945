import { type Doc, insertOp, type JSONOpList, moveOp, type Path, removeOp } from 'ot-json1';

/** A list in which each id stands once, so that what came, went and moved can be told. */
export const is_id_list = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((id) => typeof id === 'string') && new Set(value).size === value.length;

/**
 * Leads from one state of a list of ids to a later one, and leaves alone what co-editors do to it meanwhile. `entry_of`
 * gives what the list holds for a new id.
 */
export function list_changes(
  path: Path,
  before: string[],
  now: string[],
  entry_of: (id: string) => Doc = (id) => id,
): JSONOpList[] {
  const list = [...before];
  const left = new Set(now);
  const ops: (JSONOpList | null)[] = [];
  const move = (from: number, to: number) => {
    ops.push(moveOp([...path, from], [...path, to]));
    list.splice(to, 0, ...list.splice(from, 1));
  };
  for (const [index, id] of [...before.entries()].reverse()) {
    if (left.has(id)) continue;
    ops.push(removeOp([...path, index]));
    list.splice(index, 1);
  }
  for (const [index, id] of now.entries()) {
    // One that goes back makes way for all that follow it.
    if (list[index + 1] === id) move(index, Math.min(now.indexOf(list[index] as string), list.length - 1));
    const from = list.indexOf(id);
    if (from === index) continue;
    if (from > 0) move(from, index);
    else {
      ops.push(insertOp([...path, index], entry_of(id)));
      list.splice(index, 0, id);
    }
  }
  return ops.filter((op) => op !== null);
}
