import { type JSONOp, type JSONOpComponent, type JSONOpList, type as json1 } from 'ot-json1';

/**
 * Moves a client's operations and one of the server's past each other: each of them meets the server's as the one
 * before has left it. Both sides must call this very function, or their documents drift apart.
 */
export function rebase(own: JSONOpList[], theirs: JSONOp): { own: JSONOpList[]; theirs: JSONOp } {
  const moved: JSONOpList[] = [];
  let other = theirs;
  for (const op of own) {
    if (!other || are_apart(op, other)) {
      moved.push(op);
      continue;
    }
    const next = transform(op, other, 'right');
    other = transform(other, op, 'left');
    if (next) moved.push(next);
  }
  return { own: moved, theirs: other };
}

function transform(op: JSONOpList, other: JSONOpList, side: 'left' | 'right') {
  const moved = json1.transformNoConflict(op, other, side);
  return moved ? without_inner_removals(moved) : null;
}

/**
 * A removal that meets an insert below it comes to name what was inserted. It would then fail on a client that has
 * skipped the insert, as one does whose workspace is being replaced.
 */
function without_inner_removals(op: JSONOpList): JSONOpList {
  const end = op.findIndex((part) => is_component(part) && part.r !== undefined) + 1;
  if (end > 0 && only_removes(op.slice(end))) return op.slice(0, end);
  return op.map((part) => (Array.isArray(part) ? without_inner_removals(part) : part));
}

const is_component = (part: JSONOpList[number]): part is JSONOpComponent =>
  typeof part === 'object' && !Array.isArray(part);

const only_removes = (op: JSONOpList): boolean =>
  op.every((part) =>
    Array.isArray(part) ? only_removes(part) : !is_component(part) || Object.keys(part).join() === 'r',
  );

/** Under different keys of one map, as most pairs are; json1 takes a hundred times as long to find that out. */
function are_apart(a: JSONOpList, b: JSONOpList) {
  for (let i = 0; typeof a[i] === 'string' && typeof b[i] === 'string'; i++) if (a[i] !== b[i]) return true;
  return false;
}
