import type { JSONOp, JSONOpList } from 'ot-json1';
import { rebase } from '#coll';

/** Local operations. */
export type Edit = {
  ops: JSONOpList[];
  /** The workspace whose lock they need. */
  lock?: string;
  /** Made without a connection, or while it stalled: they may be the work of an hour. */
  is_offline?: boolean;
};

export const ops_of = (edits: Edit[]) => edits.flatMap(({ ops }) => ops);

/** Moves local edits and an operation of the server past each other. Gives the latter as it applies after them. */
export const move_past = (edits: Edit[], op: JSONOp): JSONOp =>
  edits.reduce((other, edit) => {
    const { own, theirs } = rebase(edit.ops, other);
    edit.ops = own;
    return theirs;
  }, op);

export const move_all_past = (edits: Edit[], ops: JSONOpList[]) =>
  ops.map((op) => move_past(edits, op)).filter((op) => op !== null);
