import type { Doc, JSONOpList } from 'ot-json1';
import { is_same, value_at } from '#coll';
import { type DocPath, decompose_op_tree } from '#document/store/doc_op.ts';

/** What an operation changes. In a list of ids, several people may do so at once. */
type Place = { path: DocPath; is_in_list: boolean };

export function places_of(op: JSONOpList): Place[] {
  const { pick, drop, edit } = decompose_op_tree(op);
  return [...pick, ...drop, ...edit].map(({ path }) => {
    const position = path.findIndex((key) => typeof key === 'number');
    if (position < 0) return { path, is_in_list: false };
    return { path: path.slice(0, position), is_in_list: position === path.length - 1 };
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
