import type { Doc, JSONOpList } from 'ot-json1';
import { workspace_of } from '#coll';
import { type DocPath, decompose_op_tree } from '#document/store/doc_op.ts';
import { is_same, value_at } from './missed_changes.ts';

/** What an operation changes. In a list of ids, several people may do so at once. */
type Place = { path: DocPath; is_in_list: boolean };

export function places_of(op: JSONOpList): Place[] {
  // Blocks hang together, so the scripts of an actor or scene are one thing.
  if (workspace_of(op)) return [{ path: op.slice(0, 4) as DocPath, is_in_list: false }];
  const { pick, drop, edit } = decompose_op_tree(op);
  return [...pick, ...drop, ...edit].map(({ path }) => {
    const position = path.findIndex((key) => typeof key === 'number');
    if (position < 0) return { path, is_in_list: false };
    return { path: path.slice(0, position), is_in_list: position === path.length - 1 };
  });
}

/** Whether an operation only writes blocks and notes that the scripts had not before: they stand apart from all others. */
export function writes_new_blocks(op: JSONOpList, before: Doc) {
  if (!workspace_of(op)) return false;
  const { pick, drop, edit } = decompose_op_tree(op);
  return [...pick, ...drop, ...edit].every(({ path }) => {
    const [scripts, id] = [path.slice(0, 4), path[5]];
    const is_known = (part: string) => value_at(before, [...scripts, part, id ?? '']) !== undefined;
    return id !== undefined && !['blocks', 'comments'].some(is_known);
  });
}

/** Whether one of the places lies in the other. */
function meet(a: Place, b: Place) {
  const depth = Math.min(a.path.length, b.path.length);
  for (let i = 0; i < depth; i++) if (a.path[i] !== b.path[i]) return false;
  return !(a.is_in_list && b.is_in_list && a.path.length === b.path.length);
}

/** Whether operations of others have changed one of these places, to something else than this user has there. */
export function is_contested(places: Place[], theirs: JSONOpList[], mine: Doc, shared: Doc) {
  const their_places = theirs.flatMap(places_of);
  return places.some(
    (place) =>
      their_places.some((other) => meet(place, other)) &&
      !is_same(value_at(mine, place.path), value_at(shared, place.path)),
  );
}
