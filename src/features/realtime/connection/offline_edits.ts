import type { Doc, JSONOpList } from 'ot-json1';
import { apply_ops, type LockEntry, path_of, workspace_of } from '#coll';
import type { Edit } from './ot_client.ts';

/** Images and sounds that were made offline have no URL yet, and co-editors have nothing else. */
const RESOURCES = /^(audio|theatre\/styles)(\/|$)/;

/** What must be as it was for the operation to fit: positions count in the whole list, blocks in all the scripts. */
function place_of(op: JSONOpList) {
  if (workspace_of(op)) return op.slice(0, 4) as string[];
  const path = path_of(op);
  const position = path.findIndex((part) => typeof part === 'number');
  return (position < 0 ? path : path.slice(0, position)) as string[];
}

const value_at = (doc: Doc, place: string[]) =>
  place.reduce<unknown>((at, key) => (at as Record<string, unknown> | undefined)?.[key], doc);

/** Neither the order of keys counts, which tells who was quicker, nor a key without a value, which is never sent. */
function is_same(a: unknown, b: unknown): boolean {
  if (a === b || !a || !b || typeof a !== 'object' || typeof b !== 'object') return a === b;
  const [one, other] = [a as Record<string, unknown>, b as Record<string, unknown>];
  return Object.keys({ ...one, ...other }).every((key) => is_same(one[key], other[key]));
}

/** What a user has edited since the connection was lost. */
export class OfflineEdits {
  readonly edits: Edit[] = [];
  /** The document that all had then. */
  private readonly base: Doc;

  constructor(base: object) {
    this.base = base as Doc;
  }

  add({ ops, lock }: Edit) {
    const lasting = ops.filter((op) => op[0] !== 'extra');
    if (lasting.length > 0) this.edits.push({ ops: lasting, lock });
  }

  /** The shared document of now with these edits; nothing where a co-editor has been at the same things. */
  on_top_of(doc: Doc, locks: LockEntry[]): Doc | undefined {
    const ops = this.edits.flatMap((edit) => edit.ops);
    const places = new Map(ops.map(place_of).map((place) => [place.join('/'), place]));
    for (const [name, place] of places)
      if (RESOURCES.test(name) || !is_same(value_at(this.base, place), value_at(doc, place))) return undefined;
    if (this.edits.some(({ lock }) => locks.some(({ id }) => id === lock))) return undefined;
    try {
      return apply_ops(doc, ops);
    } catch {
      return undefined;
    }
  }
}
