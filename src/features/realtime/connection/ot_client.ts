import type { JSONOpList } from 'ot-json1';
import { v4 as new_id } from 'uuid';
import {
  AckCode,
  add_the_same,
  apply_ops,
  changes_between,
  deletes_work,
  is_lasting,
  is_safe_op,
  is_same,
  map_scripts,
  type OperationAck,
  type OperationRelay,
  path_of,
  rebase,
  type StoredAnswer,
  value_at,
  workspace_of,
} from '#coll';
import { type Lost, merge, more_of } from '#document/merge/merge.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { type BlockRecord, is_definition, settled_scripts } from '#plyk';
import { new_resources, type ResourceUrls, url_ops } from './resource_urls.ts';

/** Local operations, with the workspace whose lock they need. */
export type Edit = { ops: JSONOpList[]; lock?: string };
export type Message = Edit & { id: string; revision: number; is_brief: boolean };
/** Of what is unsent. */
type Part = Edit & { is_brief: boolean };

/** What the server tells whoever joins. */
type Joined = { revision: number; doc: object; last_answer?: StoredAnswer | null };

const without_people = (doc: ProjectDocument): ProjectDocument =>
  doc.extra ? { ...doc, extra: { ...doc.extra, user_state: {} } } : doc;

const is_move = (op: JSONOpList) => op.some(Array.isArray);
const list_of = (op: JSONOpList) =>
  path_of(op)
    .filter((part) => typeof part === 'string')
    .join('/');

const move_past = (ops: JSONOpList[], others: JSONOpList[]) =>
  others.reduce<JSONOpList[]>((own, one) => rebase(own, one).own, ops);

/** As the server will store it, which leaves one block in a place where two people have each put one. */
const with_contested = (doc: ProjectDocument, ops: JSONOpList[]) =>
  ops.length === 0 ? doc : map_scripts(apply_ops(doc, ops), settled_scripts);

/** Whether the operation deletes a function, or names it anew. */
function frees_name(op: JSONOpList, before: ProjectDocument) {
  const [, , , , part, , change, field] = op;
  if (part !== 'blocks' || (typeof change !== 'object' && field !== 'NAME')) return false;
  const block = value_at(before, path_of(op).slice(0, 6)) as BlockRecord | undefined;
  return block !== undefined && is_definition(block);
}

/**
 * The books of a shared document: what the server has (`shared`), what the user has made of that (`document`), and what the
 * editor shows (`open_doc`). How two edits become one, `merge` alone says. What is to be sent or shown is where these differ.
 */
export class OtClient {
  /** As the server had it after `revision` operations. */
  private shared: ProjectDocument;
  private revision: number;
  /** The message under way, the document that it leads to, and what others have done since. */
  private sent: (Message & Part & { document?: ProjectDocument; relayed: JSONOpList[] }) | undefined;
  /** The shared document with those of the user's edits that others can have: until then, images may lack their URL. */
  private ready: ProjectDocument;
  /** What the open document has of it, and had before the later edits. Unset as long as that is another one. */
  private open_doc: { before: ProjectDocument; shown: ProjectDocument } | undefined;
  /** The latest answer of `joined`. */
  private known: { of: unknown[]; merged: ProjectDocument; lost: Lost } | undefined;
  /** The document that is being loaded. */
  private opening: ProjectDocument | undefined;
  /** Scripts that the user has edited, and whether others may hold them: the edits are late. */
  private readonly locks = new Map<string, { is_brief: boolean }>();
  /** Of the edits that have met those of others. */
  private gave_way: Lost = 'nothing';

  /** `open_doc` is the same, but for who is where. */
  constructor(shared: object, revision: number, open_doc?: Pick<ProjectDocument, 'extra'>) {
    this.shared = shared as ProjectDocument;
    this.ready = this.shared;
    this.revision = revision;
    if (open_doc) this.show({ ...this.shared, extra: open_doc.extra });
  }

  get is_open() {
    return this.open_doc !== undefined;
  }

  private show(shown: ProjectDocument, before = shown) {
    this.open_doc = { before, shown };
  }

  /** Who is where is no edit: without others, the open document stays the same as before. */
  private show_people(extra: ProjectDocument['extra'], extra_before = extra) {
    if (!this.open_doc) return;
    const { before, shown } = this.open_doc;
    const now = { ...shown, extra };
    this.show(now, before === shown ? now : { ...before, extra: extra_before });
  }

  /** Also those that had to give way, until the user has been asked whether to keep them. */
  get has_unsent_edits() {
    return this.lost === 'work' || this.sent?.ops.some(is_lasting) || this.unsent_ops.some(is_lasting);
  }

  /** The id of the message under way. */
  get unanswered() {
    return this.sent?.id;
  }

  private get unsent_ops() {
    return changes_between(this.shared, this.document);
  }

  /** The edits of others that the open document has not got yet. */
  get lacking_ops() {
    return this.open_doc ? changes_between(this.open_doc.shown, this.document).filter(is_lasting) : [];
  }

  needs_lock(entity_id: string) {
    return this.sent?.lock === entity_id || this.locks.has(entity_id);
  }

  /** The user's operations, which the open document has already. */
  applyClient({ ops, lock }: Edit) {
    const { open_doc } = this;
    if (!open_doc) return;
    this.show(apply_ops(open_doc.shown, ops), open_doc.before);
    if (lock) this.locks.set(lock, { is_brief: false });
  }

  /** What the later edits make of the shared document. A command has several lists, and makes sense only as a whole. */
  private get joined() {
    const { open_doc, ready } = this;
    if (!open_doc) return { merged: ready, lost: 'nothing' } as const;
    if (this.known?.of[0] !== open_doc || this.known.of[1] !== ready)
      this.known = { of: [open_doc, ready], ...merge(open_doc.before, open_doc.shown, ready) };
    return this.known;
  }

  /** The shared document with all of the user's edits. */
  get document() {
    return this.joined.merged;
  }

  /** All edits are ready for others. */
  private make_ready() {
    this.gave_way = this.lost;
    this.ready = this.document;
    if (this.open_doc) this.show(this.open_doc.shown);
  }

  private take(base: ProjectDocument, theirs: ProjectDocument) {
    const { merged, lost } = merge(base, this.ready, theirs);
    this.ready = merged;
    this.gave_way = more_of(this.gave_way, lost);
  }

  /** Of the user's edits, until they know. The latest ones may still have to meet the others'. */
  get lost() {
    return more_of(this.gave_way, this.joined.lost);
  }

  forget_lost() {
    this.make_ready();
    this.gave_way = 'nothing';
  }

  /** What can go out next, the best first: the scripts of one workspace only, as an answer says what has become of one lock. */
  private parts_of(): Part[] {
    const unsent = changes_between(this.shared, this.document);
    // Another function may have got the name that one has lost.
    const first = new Set(unsent.filter((op) => frees_name(op, this.shared)).map(workspace_of));
    const locks = [...this.locks].sort(([a], [b]) => Number(first.has(b)) - Number(first.has(a)));
    const parts = (locks.length > 0 ? locks : [[undefined, { is_brief: false }] as const]).map(
      ([lock, { is_brief }]): Part => {
        const ops = unsent.filter((op) => workspace_of(op) === lock || !this.locks.has(workspace_of(op) ?? ''));
        return { ops, lock, is_brief };
      },
    );
    return parts.filter(({ ops }) => ops.length > 0);
  }

  next_message(): Message | undefined {
    if (this.sent) return undefined;
    this.make_ready();
    const { unsent_ops } = this;
    const edited = new Set(unsent_ops.map(workspace_of));
    for (const id of this.locks.keys()) if (!edited.has(id)) this.locks.delete(id);
    const parts = this.parts_of();
    const [part] = parts;
    if (!part) {
      this.shared = this.document;
      return undefined;
    }
    if (part.lock) {
      // Others have their turn next: the server puts a call on again as long as its function, in another script, is there.
      this.locks.delete(part.lock);
      this.locks.set(part.lock, { is_brief: part.is_brief });
    }
    const document = parts.length === 1 ? this.document : undefined;
    this.sent = { ...part, id: new_id(), revision: this.revision, document, relayed: [] };
    return this.sent;
  }

  /** Those of others. Throws when they are unsafe or do not fit: nothing can go on from there. */
  applyServer({ op }: Pick<OperationRelay, 'op'>, holds_lock: (entity_id: string) => boolean) {
    const ops = op.flat().filter((one) => one !== null);
    if (!ops.every(is_safe_op)) throw new Error('A relayed operation is malformed.');
    const now = apply_ops(this.shared, ops);
    const earlier = this.sent?.relayed ?? [];
    const all = [...earlier, ...ops];
    // What others have removed the place of does not arrive.
    const own = this.contested_ops(ops, now, holds_lock).filter((op) => move_past([op], all).length > 0);
    const base = with_contested(this.shared, move_past(own, earlier));
    const theirs = with_contested(now, move_past(own, all));
    if (this.sent) this.sent.relayed = all;
    this.take(base, theirs);
    this.shared = now;
    this.revision += op.flat().length;
  }

  /**
   * The own ones under way on scripts that others have changed, too, and on lists that both have sorted. The server will
   * join both, so that these count as there already: else two editors would take back each other's edits for ever.
   */
  private contested_ops(theirs: JSONOpList[], { theatre }: ProjectDocument, holds_lock: (id: string) => boolean) {
    const { ops = [], lock, relayed = [] } = this.sent ?? {};
    const since = [...relayed, ...theirs];
    // The server refuses them when others have brought back the same record.
    if (add_the_same(ops, since)) return [];
    if (ops.some((op) => since.some((other) => deletes_work(op, other)))) return [];
    const contested = new Set(theirs.map(workspace_of));
    contested.delete(undefined);
    // The server refuses those on scripts that others have changed, unless the user holds them.
    if (lock && !holds_lock(lock)) contested.delete(lock);
    const sorted = new Set(theirs.filter(is_move).map(list_of));
    const sorted_by_both = new Set(
      ops
        .filter(is_move)
        .map(list_of)
        .filter((list) => sorted.has(list)),
    );
    return ops.filter((op) => {
      if (sorted_by_both.has(list_of(op))) return true;
      const id = workspace_of(op) ?? '';
      return contested.has(id) && (id in theatre.actors || id in theatre.scenes) && !this.has_taken_back(op);
    });
  }

  /** Whether the user has what the operation changes as it was before: then it is to be as others have it by now. */
  private has_taken_back(op: JSONOpList) {
    const path = path_of(op);
    return is_same(value_at(this.document, path), value_at(this.shared, path));
  }

  serverAck({ code, length }: Pick<OperationAck, 'code' | 'length'>) {
    this.shared = this.with_sent(code);
    this.revision += length;
    this.sent = undefined;
  }

  /** The shared document with the message under way, as the server has taken it. */
  private with_sent(code: number) {
    const { sent, shared } = this;
    if (!sent) return shared;
    let { ops } = sent;
    if (code === AckCode.WorkspaceReplaced && sent.lock) {
      ops = ops.filter((op) => workspace_of(op) !== sent.lock);
      // They go out again: first beside the holder of the lock, and then, if that is refused too, without one.
      if (sent.is_brief) this.locks.delete(sent.lock);
      else this.locks.set(sent.lock, { is_brief: true });
    }
    // Of thousands of blocks, nothing is copied.
    if (sent.document && sent.relayed.length === 0 && ops === sent.ops) return sent.document;
    return apply_ops(shared, move_past(ops, sent.relayed));
  }

  /** The server has taken nothing of the message under way. */
  take_back_message() {
    this.sent = undefined;
  }

  /** The connection is there again. */
  rejoin({ revision, doc, last_answer }: Joined) {
    const has_arrived = this.sent && last_answer?.id === this.sent.id;
    const base = has_arrived ? this.with_sent(last_answer.code) : this.shared;
    this.sent = undefined;
    // What is equal stays the same object.
    const { extra } = doc as ProjectDocument;
    this.shared = { ...apply_ops(base, changes_between(base, doc)), extra };
    this.revision = revision;
    for (const id of this.locks.keys()) this.locks.set(id, { is_brief: true });
    this.take(base, this.shared);
  }

  /** Everybody's presence ends with the connection. */
  disconnect() {
    this.shared = without_people(this.shared);
    this.ready = without_people(this.ready);
    this.show_people(this.open_doc?.shown.extra);
    if (this.sent) this.sent = { ...this.sent, ops: this.sent.ops.filter(is_lasting), document: undefined };
  }

  /**
   * What the open document is to take over next: all of it, or who is where, which disturbs nobody.
   */
  next_change(only_presence: boolean): JSONOpList[] {
    const { open_doc, document, ready } = this;
    if (!open_doc || open_doc.shown === document) return [];
    const { shown } = open_doc;
    if (only_presence) {
      this.show_people(document.extra, ready.extra);
      return changes_between(shown.extra, document.extra, ['extra']);
    }
    this.gave_way = this.lost;
    this.show(document, ready);
    return changes_between(shown, document);
  }

  /** Images and sounds that were made without a connection may have no URL, and co-editors have nothing else. */
  get unsent_resources() {
    return new Map([...new_resources(this.shared, this.ready), ...this.later_resources]);
  }

  private get later_resources() {
    const { open_doc } = this;
    return open_doc ? new_resources(open_doc.before, open_doc.shown) : new Map<string, string>();
  }

  /** `made_for` were the unsent ones when the uploads began. Gives the URLs that the open document is to have, too. */
  add_urls(urls: ResourceUrls, made_for: ReadonlyMap<string, string>): ResourceUrls {
    const { open_doc } = this;
    if (!open_doc) return new Map();
    const ops_in = (doc: ProjectDocument) => url_ops(doc, urls, made_for);
    const with_urls = (doc: ProjectDocument) => apply_ops(doc, ops_in(doc));
    const written = new Set(ops_in(open_doc.shown).map((op) => op.at(-3)));
    // With the URL of a later drawing, the earlier state would hide that there is one.
    const { later_resources } = this;
    const of_earlier = new Map([...urls].filter(([id]) => !later_resources.has(id)));
    this.ready = with_urls(this.ready);
    this.show(with_urls(open_doc.shown), apply_ops(open_doc.before, url_ops(open_doc.before, of_earlier, made_for)));
    return new Map([...urls].filter(([id]) => written.has(id)));
  }

  /** Gives the document to load. */
  open() {
    this.make_ready();
    this.opening = this.ready;
    return this.opening;
  }

  /** Another document is open now. Tells whether it is the one that was to be loaded. */
  has_opened(doc: object | null) {
    if (!this.opening || this.opening !== doc) return false;
    this.make_ready();
    this.show(this.opening);
    this.opening = undefined;
    return true;
  }
}
