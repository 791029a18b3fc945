import type { Doc, JSONOpComponent, JSONOpList } from 'ot-json1';
import { apply_ops, type LockEntry, workspace_of } from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import { type DocPath, decompose_op_tree } from '#document/store/doc_op.ts';
import { changes_between, is_same, replacement, value_at } from './missed_changes.ts';
import { type Edit, move_past } from './ot_client.ts';

/** What an operation changes. In a list of ids, several people may do so at once. */
type Place = { path: DocPath; is_in_list: boolean; inserted?: unknown };

function places_of(op: JSONOpList): Place[] {
  // Blocks hang together, so the scripts of an actor or scene are one thing.
  if (workspace_of(op)) return [{ path: op.slice(0, 4) as DocPath, is_in_list: false }];
  const { pick, drop, edit } = decompose_op_tree(op);
  return [...pick, ...drop, ...edit].map(({ path, op: { i } }) => {
    const position = path.findIndex((key) => typeof key === 'number');
    if (position < 0) return { path, is_in_list: false };
    const is_in_list = position === path.length - 1;
    return { path: path.slice(0, position), is_in_list, inserted: is_in_list ? i : undefined };
  });
}

/** What shows whether the change is there. Others may have changed the same list. */
function state_of({ path, inserted }: Place, doc: Doc) {
  const value = value_at(doc, path);
  return inserted !== undefined && Array.isArray(value) ? value.includes(inserted) : value;
}

/** Whether one of the places lies in the other. */
function meet(a: Place, b: Place) {
  const depth = Math.min(a.path.length, b.path.length);
  for (let i = 0; i < depth; i++) if (a.path[i] !== b.path[i]) return false;
  return !(a.is_in_list && b.is_in_list && a.path.length === b.path.length);
}

const is_component = (part: JSONOpList[number] | undefined): part is JSONOpComponent =>
  typeof part === 'object' && !Array.isArray(part);

const ops_of = (edits: Edit[]) => edits.flatMap(({ ops }) => ops);

const lasting = ({ ops, lock }: Edit): Edit => ({ ops: ops.filter((op) => op[0] !== 'extra'), lock });

/** By id, for an image or a sound. */
export type ResourceUrls = Map<string, { url: string; cdn_url: string }>;

/** Tells of an operation that writes the record of an image or a sound which one it is. */
function written_resource(op: JSONOpList) {
  const [kind, id, change] = op[0] === 'theatre' ? op.slice(1) : op;
  const is_record = (kind === 'styles' || kind === 'audio') && is_component(change) && change.i !== undefined;
  return is_record ? String(id) : undefined;
}

function with_urls(op: JSONOpList, urls: ResourceUrls): JSONOpList {
  const found = urls.get(written_resource(op) ?? '');
  const change = op.at(-1) as JSONOpComponent;
  return found ? [...op.slice(0, -1), { ...change, i: { ...(change.i as object), ...found } as Doc }] : op;
}

export type Merge = {
  /** The shared document with the user's edits. */
  doc: ProjectDocument;
  /** These edits, as they fit the shared document. */
  edits: Edit[];
  /** Co-editors have changed the same things, or hold them: theirs stay. */
  has_conflict: boolean;
  /** What the others have done meanwhile, as it fits the open document. Unset when that document is unknown. */
  missed?: JSONOpList[];
};

/** What a user has edited and the server may not have, from the moment in which the connection was lost. */
export class OfflineEdits {
  /** The shared document, as it was last known. */
  private readonly base: Doc;
  /** Was under way: nobody knows whether it has arrived. */
  private readonly sent: Edit | undefined;
  private readonly edits: Edit[];

  constructor(base: Doc, sent?: Edit, edits: Edit[] = []) {
    this.base = base;
    this.sent = sent && lasting(sent);
    this.edits = edits.map(lasting);
  }

  private get all_ops() {
    return [...(this.sent?.ops ?? []), ...ops_of(this.edits)];
  }

  get has_edits() {
    return this.all_ops.length > 0;
  }

  add(edit: Edit) {
    this.edits.push(lasting(edit));
  }

  /** Images and sounds that were made offline may have no URL, and co-editors have nothing else. */
  get has_resources() {
    return ops_of(this.edits).some(written_resource);
  }

  add_urls(urls: ResourceUrls) {
    for (const edit of this.edits) edit.ops = edit.ops.map((op) => with_urls(op, urls));
  }

  /** The connection was lost again, while these edits were on their way. */
  as_sent() {
    return new OfflineEdits(this.base, { ops: this.all_ops });
  }

  /** Brings the edits and what the others have done meanwhile together. */
  merge(shared: Doc, locks: LockEntry[]): Merge {
    const { sent } = this;
    const with_sent = apply_ops(this.base, sent?.ops ?? []);
    const arrival = sent && this.find_arrival(sent, with_sent, shared);
    const has_arrived = arrival !== 'lost';
    const base = has_arrived ? with_sent : this.base;
    const edits = [...(sent && !has_arrived ? [sent] : []), ...this.edits].map((edit) => ({ ...edit }));
    const mine = apply_ops(with_sent, ops_of(this.edits));
    const missed = changes_between(base, shared);

    const held = edits.flatMap(({ lock }) => locks.filter(({ id }) => id === lock));
    for (const { id } of held) {
      const path = ops_of(edits)
        .find((op) => workspace_of(op) === id)
        ?.slice(0, 4) as DocPath | undefined;
      // Sweeps the edits of these scripts away.
      if (path) missed.push(replacement(path, value_at(shared, path), value_at(shared, path)));
    }

    const theirs = missed.flatMap(places_of);
    const is_contested = (place: Place) =>
      theirs.some((other) => meet(place, other)) && !is_same(value_at(mine, place.path), value_at(shared, place.path));
    const has_conflict = arrival === 'unclear' || this.all_ops.flatMap(places_of).some(is_contested);

    const moved = missed.map((op) => move_past(edits, op)).filter((op) => op !== null);
    const left = edits.filter(({ ops }) => ops.length > 0);
    for (const edit of left) if (!edit.ops.some((op) => workspace_of(op) === edit.lock)) edit.lock = undefined;
    const doc = apply_ops(shared, ops_of(left)) as unknown as ProjectDocument;
    return { doc, edits: left, has_conflict, missed: moved };
  }

  /** A message arrives as a whole, so any place that only it has changed tells: best of all a new id. */
  private find_arrival({ ops }: Edit, with_sent: Doc, shared: Doc) {
    const changed = ops.flatMap(places_of).flatMap((place) => {
      const [before, after, now] = [this.base, with_sent, shared].map((doc) => state_of(place, doc));
      const is_fresh = before === undefined || place.inserted !== undefined;
      return is_same(before, after) ? [] : { is_fresh, is_new: is_same(now, after), is_old: is_same(now, before) };
    });
    const fresh = changed.filter(({ is_fresh }) => is_fresh);
    if (fresh.some(({ is_new }) => is_new)) return 'arrived';
    const telling = fresh.length > 0 ? fresh : changed;
    const has_new = telling.some(({ is_new }) => is_new);
    const has_old = telling.some(({ is_old }) => is_old);
    if (has_new === has_old) return telling.length > 0 ? 'unclear' : 'arrived';
    return has_new ? 'arrived' : 'lost';
  }
}
