import { type JSONOp, type JSONOpList, type as json1 } from 'ot-json1';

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
    const next = json1.transformNoConflict(op, other, 'right');
    other = json1.transformNoConflict(other, op, 'left') ?? null;
    if (next) moved.push(next);
  }
  return { own: moved, theirs: other };
}

/** Under different keys of one map, as most pairs are; json1 takes a hundred times as long to find that out. */
function are_apart(a: JSONOpList, b: JSONOpList) {
  for (let i = 0; typeof a[i] === 'string' && typeof b[i] === 'string'; i++) if (a[i] !== b[i]) return true;
  return false;
}
