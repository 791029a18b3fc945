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

/** Adds ids where they stand in `order`: after the nearest one before them that the list has. */
export function add_in_order(list: string[], ids: string[], order: string[]) {
  const longer = [...list];
  for (const id of ids) {
    const before = order.slice(0, order.indexOf(id)).findLast((other) => longer.includes(other));
    longer.splice(before === undefined ? 0 : longer.indexOf(before) + 1, 0, id);
  }
  return longer;
}

/** What both have added and removed, in the order of whoever has changed that; if both have, in theirs. */
export function merge_lists(base: string[], mine: string[], theirs: string[]) {
  const is_sorted_anew = (list: string[]) =>
    base.filter((id) => list.includes(id)).join() !== list.filter((id) => base.includes(id)).join();
  const [list, other] = is_sorted_anew(mine) && !is_sorted_anew(theirs) ? [mine, theirs] : [theirs, mine];
  const left = list.filter((id) => other.includes(id) || !base.includes(id));
  const added = other.filter((id) => !base.includes(id) && !left.includes(id));
  return add_in_order(left, added, other);
}
