import type { Doc, JSONOpComponent, JSONOpList } from 'ot-json1';
import { v4 as new_id } from 'uuid';
import {
  AckCode,
  apply_ops,
  changes_between,
  deleted_entity,
  format_op_path,
  is_lasting,
  is_safe_op,
  type OperationAck,
  type OperationRelay,
  path_of,
  presence_of,
  type StoredAnswer,
  value_at,
  workspace_of,
} from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import { GONE } from '#document/references/entity_reference_fields.ts';
import type { DocPath } from '#document/store/doc_op.ts';
import type { BlockDataJson } from '#plyk';
import { is_contested, places_of } from './changed_places.ts';
import { type Edit, move_all_past, ops_of } from './edit.ts';
import { adapt_calls, lost_functions, type Versions } from './function_names.ts';
import { lost_pieces } from './lost_pieces.ts';
import { merge_scripts } from './merge_scripts.ts';
import { names_apart } from './names_apart.ts';
import { type ResourceUrls, with_urls, written_resource } from './resource_urls.ts';

export type Message = Edit & { id: string; revision: number };
type Change = {
  ops: JSONOpList[];
  user_id?: string;
  /** It came while there was no connection. The open document may be unable to follow. */
  is_missed?: boolean;
};
type Relay = Change & { user_id: string };
/** What the server tells whoever joins. */
type Joined = { revision: number; doc: object; last_answer?: StoredAnswer | null };

/** Of one actor or scene, before others have changed them, without and with the user's edits. */
type EditedScripts = Omit<Edit, 'ops'> & { path: DocPath; base: BlockDataJson; mine: BlockDataJson };

/** Milliseconds. A connection that stalls for longer is as good as none: the user has gone on without the others. */
const STALL = 5000;

/** The shared document without the user's edits, and with them. */
type Before = { base: Doc; mine: OtClient['document'] };

/** An actor goes with its images and its own variables, a scene with its broadcasts, too. */
const DELETED_TOGETHER: unknown[] = ['theatre', 'variables', 'variable_order', 'broadcasts'];

/** Where somebody works. The other lists of a scene change with what is in it. */
const WORK = /^theatre\/(actors|styles|scenes\/:id\/(block_data_json|styles))/;

const is_relay = (message: Relay | OperationAck): message is Relay => 'ops' in message;
const is_presence = ({ ops }: Change) => ops.every(presence_of);
const is_insert = (op: JSONOpList) => Object.keys(op.at(-1) ?? {}).join() === 'i';
/** A field or shadow of a block had lost the name of one of these. */
function names_again(op: JSONOpList, ids: string[]) {
  const { r, i } = op.at(-1) as JSONOpComponent;
  return typeof i === 'string' && ids.some((id) => i.replaceAll(id, GONE) === r);
}
const has_first_scene = (doc: Doc) =>
  value_at(doc, ['theatre', 'scenes', String(value_at(doc, ['theatre', 'scenes_order', 0]))]) !== undefined;
const without_presence = (changes: Change[]) =>
  changes.map((change) => ({ ...change, ops: change.ops.filter((op) => !presence_of(op)) }));

/**
 * This editor's part of the operational transformation, and all that it knows of a shared document. At every moment
 *
 *     open document + lacks = shared + sent + waiting
 *
 * A connection that is lost or there again changes none of that: joining only brings what came in between, as one more
 * change of the server. Nor does a load, which puts a later state in the place of the open document.
 */
export class OtClient {
  /** The document as the server had it after `revision` operations. */
  private shared: Doc;
  private revision: number;
  /** The message under way. */
  private sent: Message | undefined;
  private sent_at = 0;
  private waiting: Edit[] = [];
  /** Until the answer to a message with a lock is there. */
  private inbox: (Relay | OperationAck)[] = [];
  /** What the server has and the open document has not. Unset as long as that is another one. */
  private lacks: Change[] | undefined;
  /** The document that is being loaded, and what it will lack. */
  private opening: { doc: object; lacks: Change[] } | undefined;

  constructor(shared: object, revision: number, is_open: boolean) {
    this.shared = shared as Doc;
    this.revision = revision;
    if (is_open) this.lacks = [];
  }

  get is_open() {
    return this.lacks !== undefined;
  }

  private get pending(): Edit[] {
    return this.sent ? [this.sent, ...this.waiting] : this.waiting;
  }

  private get extra() {
    return (this.shared as { extra?: { [key: string]: Doc } }).extra ?? {};
  }

  get has_unsent_edits() {
    return ops_of(this.pending).some(is_lasting);
  }

  /** The edits of others that the open document has not got yet. */
  get lacking_ops() {
    return this.lacks?.flatMap(({ ops }) => ops).filter(is_lasting) ?? [];
  }

  get has_missed_ops() {
    return this.lacks?.some(({ ops, is_missed }) => is_missed && ops.length > 0) ?? false;
  }

  /** The open document can follow what came while there was no connection. */
  follow_missed_ops() {
    for (const change of this.lacks ?? []) change.is_missed = false;
  }

  /** The shared document with the user's edits. */
  get document() {
    return apply_ops(this.shared, ops_of(this.pending)) as Record<string, Doc> & ProjectDocument;
  }

  /** Who is where, also while a load is under way. */
  get user_states() {
    const own = ops_of(this.pending).filter(presence_of);
    return (apply_ops({ extra: this.extra }, own) as unknown as Pick<ProjectDocument, 'extra'>).extra?.user_state ?? {};
  }

  needs_lock(entity_id: string) {
    return this.pending.some(({ lock }) => lock === entity_id);
  }

  /** Takes operations that the open document has already. */
  applyClient({ ops, lock }: Edit) {
    const edit = { ops, lock };
    for (const change of this.lacks ?? []) change.ops = move_all_past([edit], change.ops);
    this.waiting.push(edit);
    this.opening?.lacks.push({ ops: edit.ops });
  }

  /** Joins the edits that wait, up to one that needs a second lock: an answer brings the scripts of one workspace. */
  next_message(): Message | undefined {
    if (this.sent) return undefined;
    const edits = this.waiting.filter(({ ops }) => ops.length > 0);
    const lock = edits.find((edit) => edit.lock)?.lock;
    const end = edits.findIndex((edit) => edit.lock && edit.lock !== lock);
    this.waiting = end < 0 ? [] : edits.splice(end);
    const is_offline = edits.some((edit) => edit.is_offline);
    if (edits.length > 0) this.sent = { id: new_id(), revision: this.revision, ops: ops_of(edits), lock, is_offline };
    this.sent_at = performance.now();
    return this.sent;
  }

  /** Whether somebody has gone on with what the user has deleted. A new join finds out what becomes of it. */
  deletes_work_of({ op }: OperationRelay) {
    const deleted = new Set(ops_of(this.pending).map(deleted_entity));
    return op.flat().some((one) => workspace_of(one) !== undefined && deleted.has(workspace_of(one)));
  }

  /**
   * Tells whether scripts that the user has edited had to give way: a co-editor was quicker. Throws when the operations
   * are unsafe or do not fit: nothing can go on from there. `serverAck` does both, too.
   */
  applyServer({ op, user_id }: OperationRelay) {
    const ops = op.flat();
    if (!ops.every(is_safe_op)) throw new Error('A relayed operation is malformed.');
    this.inbox.push({ ops, user_id: String(user_id) });
    return this.read_inbox();
  }

  serverAck(answer: OperationAck) {
    this.inbox.push(answer);
    return this.read_inbox();
  }

  /**
   * In the order in which the messages came: an operation is moved past exactly those that it was on the server. With a
   * lock, only the answer tells which of the own operations these were.
   */
  private read_inbox() {
    const has_stalled = this.sent !== undefined && performance.now() - this.sent_at > STALL;
    // Also what waits behind the message, and may meet the edits of others only when it is sent itself.
    if (has_stalled) for (const edit of this.pending) edit.is_offline = true;
    const answer = this.inbox.find((message): message is OperationAck => !is_relay(message));
    if (this.sent?.lock && !answer && !this.inbox.every((message) => is_relay(message) && is_presence(message)))
      return false;
    const theirs = this.inbox.filter(is_relay).flatMap(({ ops }) => ops);
    if (answer?.code === AckCode.WorkspaceReplaced)
      this.take_back_scripts(theirs.some((op) => workspace_of(op) === this.sent?.lock));
    const deleted = new Set(theirs.map(deleted_entity));
    deleted.delete(undefined);
    const has_lost_work = has_stalled && ops_of(this.pending).some((op) => deleted.has(workspace_of(op)));
    const edited = this.edited_scripts(theirs);
    const has_met_records = theirs.some((op) => is_lasting(op) && !workspace_of(op));
    const before = has_met_records && { base: this.shared, mine: this.document };
    for (const message of this.inbox.splice(0)) {
      if (is_relay(message)) {
        this.shared = apply_ops(this.shared, message.ops);
        this.revision += message.ops.length;
        const ops = message.ops.filter((op) => !edited.has(workspace_of(op)));
        this.add({ ...message, ops, is_missed: has_lost_work });
      } else {
        this.shared = apply_ops(this.shared, this.sent?.ops ?? []);
        this.revision += message.length;
        this.sent = undefined;
      }
    }
    const has_conflict = this.merge(edited);
    if (before) this.keep_both(before);
    return has_conflict || has_lost_work;
  }

  /** What others have done has met the user's edits. Neither may cost the other a piece of music or a name of its own. */
  private keep_both({ base, mine }: Before, is_missed?: boolean) {
    if (base === mine) return;
    const joined = this.document;
    const ops = [...lost_pieces(base as typeof mine, mine, joined), ...names_apart(base, mine, joined)];
    if (ops.length === 0) return;
    this.waiting.push({ ops });
    this.show({ ops, is_missed });
  }

  /**
   * The server has left these out of the message under way. If nobody else has changed them, somebody holds the lock: then
   * they go out again without it.
   */
  private take_back_scripts(is_changed: boolean) {
    const { sent } = this;
    if (!sent?.lock) return;
    const { actors, scenes } = this.document.theatre;
    const is_refused = (op: JSONOpList) => workspace_of(op) === sent.lock;
    this.waiting.unshift({ ops: sent.ops.filter(is_refused), lock: sent.lock, is_offline: sent.is_offline });
    sent.ops = sent.ops.filter((op) => !is_refused(op));
    // The user may have deleted the actor or scene since.
    const is_there = Boolean(actors?.[sent.lock] ?? scenes?.[sent.lock]);
    for (const edit of this.waiting) {
      if (!is_there) edit.ops = edit.ops.filter((op) => !is_refused(op));
      if (edit.lock === sent.lock && !is_changed) edit.lock = undefined;
    }
  }

  /**
   * The scripts that both the user and these operations of others have changed. With a message under way, the server moves
   * the one past the other.
   */
  private edited_scripts(theirs: JSONOpList[]) {
    const edited = new Map<string | undefined, EditedScripts>();
    const changed = new Set(theirs.map(workspace_of));
    for (const op of [undefined, ...(this.sent?.ops ?? [])]) changed.delete(op && workspace_of(op));
    if (changed.size === 0) return edited;
    const { document } = this;
    for (const { ops, lock, is_offline } of this.waiting) {
      for (const op of ops.filter((op) => changed.has(workspace_of(op)))) {
        const id = workspace_of(op);
        const path = op.slice(0, 4) as DocPath;
        const [base, mine] = [this.shared, document].map((doc) => value_at(doc, path) as BlockDataJson | undefined);
        const was_offline = edited.get(id)?.is_offline;
        if (base && mine) edited.set(id, { path, base, mine, lock, is_offline: was_offline || is_offline });
      }
    }
    return edited;
  }

  /**
   * Joins the user's scripts with those that are shared by now. What both did to them has not been moved past each other.
   * Tells whether a script had to give way. The open document keeps it if the user is to be asked first.
   */
  private merge(edited: Map<string | undefined, EditedScripts>, lost_names?: Set<string>) {
    if (edited.size === 0) return false;
    let has_conflict = false;
    for (const edit of this.waiting) edit.ops = edit.ops.filter((op) => !edited.has(workspace_of(op)));
    const { document } = this;
    for (const { path, base, mine, lock, is_offline } of edited.values()) {
      const theirs = value_at(document, path) as BlockDataJson | undefined;
      // The actor or scene is gone.
      if (!theirs) continue;
      const { merged, has_conflict: is_lost } = merge_scripts(base, mine, theirs, lost_names);
      has_conflict ||= is_lost;
      this.waiting.push({ ops: changes_between(theirs, merged, path), lock, is_offline });
      this.show({ ops: changes_between(mine, merged, path), is_missed: is_offline && is_lost });
    }
    return has_conflict;
  }

  /** Operations that follow on `shared`. */
  private add(change: Change) {
    const moved = move_all_past(this.pending, change.ops);
    // Presence has nothing to do with the rest, which may have to wait.
    for (const ops of [moved.filter(presence_of), moved.filter((op) => !presence_of(op))])
      if (ops.length > 0) this.show({ ...change, ops });
  }

  private show(change: Change) {
    for (const lacks of [this.lacks, this.opening?.lacks]) lacks?.push({ ...change });
  }

  /** What the open document is to take over next. Presence disturbs nobody, so that it never has to wait. */
  next_change(only_presence: boolean) {
    const index = this.lacks?.findIndex((change) => !only_presence || is_presence(change)) ?? -1;
    return index < 0 ? undefined : this.lacks?.splice(index, 1)[0];
  }

  /** Gives the document to load. */
  open() {
    const { document } = this;
    this.opening = { doc: document, lacks: [] };
    return document;
  }

  /** Another document is open now. Tells whether it is the one that was to be loaded. */
  has_opened(doc: object | null) {
    const { opening } = this;
    if (!opening || opening.doc !== doc) return false;
    this.lacks = without_presence(opening.lacks);
    this.opening = undefined;
    return true;
  }

  /** Everybody's presence ends with the connection. What has not been read comes with the next join. */
  disconnect() {
    this.inbox = [];
    this.shared = { ...(this.shared as object), extra: { ...this.extra, user_state: {} } };
    for (const edit of this.pending) edit.ops = edit.ops.filter(is_lasting);
    if (this.lacks) this.lacks = without_presence(this.lacks);
  }

  /** Images and sounds that were made without a connection may have no URL, and co-editors have nothing else. */
  get unsent_resources() {
    return new Set(
      ops_of(this.waiting)
        .map(written_resource)
        .filter((id) => id !== undefined),
    );
  }

  /** Gives those that the user's edits lacked. What was edited during a load, the open document may still lack itself. */
  add_urls(urls: ResourceUrls): ResourceUrls {
    const unsent = this.unsent_resources;
    const lacked: ResourceUrls = new Map([...urls].filter(([id]) => unsent.has(id)));
    for (const edit of [...this.waiting, ...(this.lacks ?? [])]) edit.ops = edit.ops.map((op) => with_urls(op, lacked));
    return lacked;
  }

  /** The connection is there again. Tells whether co-editors have changed what the user has edited meanwhile: theirs stays. */
  rejoin({ revision, doc, last_answer }: Joined) {
    const shared = doc as Doc;
    const unsure = this.settle(last_answer)
      .flatMap(places_of)
      .map((place) => ({ ...place, is_in_list: false }));

    const versions = { base: this.shared, mine: this.document, theirs: doc } as object as Versions;
    const lost_names = lost_functions(versions);
    const adapting = adapt_calls(versions, lost_names);
    if (adapting.length > 0) {
      this.waiting.push({ ops: adapting });
      this.show({ ops: adapting, is_missed: true });
    }
    const mine = this.document;
    const missed = changes_between(this.shared, shared);
    for (const edit of this.waiting) edit.is_offline = true;
    const edited = this.edited_scripts(missed);
    const others = missed.filter((op) => !edited.has(workspace_of(op)));
    // Of music, both versions are kept.
    const contestable = ops_of(this.waiting).filter(([part]) => part !== 'midimusic');
    const has_conflict =
      is_contested(unsure, missed, mine, shared) || is_contested(contestable.flatMap(places_of), others, mine, shared);

    const before = { base: this.shared, mine };
    const is_in_use = missed
      .filter((op) => WORK.test(format_op_path(path_of(op))))
      .map((op) => op.slice(0, 3) as DocPath)
      // Whoever adds an actor works in its scene, too.
      .flatMap((path) => [path, ['theatre', 'scenes', String(value_at(shared, [...path, 'scene']))]])
      .some((path) => value_at(before.base, path) && !value_at(mine, path) && value_at(shared, path));
    this.shared = shared;
    this.revision = revision;
    this.add({ ops: others, is_missed: true });
    const has_lost_scripts = this.merge(edited, lost_names);
    if (is_in_use || (!has_first_scene(this.document) && has_first_scene(shared))) this.take_back_deletions();
    this.keep_both(before, true);
    for (const edit of this.waiting) if (!edit.ops.some((op) => workspace_of(op) === edit.lock)) edit.lock = undefined;
    return has_conflict || has_lost_scripts || is_in_use;
  }

  /**
   * Two may each have deleted one of the last two scenes, or one of them may have gone on with what the other has deleted.
   * Whoever was later gets back what is left on the server.
   */
  private take_back_deletions() {
    const { document, shared } = this;
    const missing = changes_between(document, shared);
    // Not the blocks: what is left of a script would not fit them.
    const records = missing.filter((op) => DELETED_TOGETHER.includes(op[0]) && is_insert(op) && !workspace_of(op));
    const ids = records.map((op) => String(op.at(-2)));
    const restored = [...records, ...missing.filter((op) => workspace_of(op) && names_again(op, ids))];
    const kept = apply_ops(document, restored);
    this.waiting = [{ ops: changes_between(shared, kept) }];
    this.show({ ops: restored, is_missed: true });
  }

  /** The server has taken nothing of the message under way. It goes out again after the next join. */
  take_back_message() {
    if (this.sent) this.waiting.unshift(this.sent);
    this.sent = undefined;
  }

  /**
   * Has the message count as arrived or lost that was under way when the connection broke. With a server that does not
   * tell, it counts as arrived, so that nothing comes twice: gives what may be lost, so that the user hears of it.
   */
  private settle(answer: StoredAnswer | null | undefined): JSONOpList[] {
    const { sent } = this;
    if (answer && answer.id === sent?.id && answer.code === AckCode.WorkspaceReplaced) this.take_back_scripts(true);
    this.sent = undefined;
    if (!sent) return [];
    if (answer !== undefined && answer?.id !== sent.id) {
      this.waiting.unshift({ ops: sent.ops, lock: sent.lock });
      return [];
    }
    this.shared = apply_ops(this.shared, sent.ops);
    return answer ? [] : sent.ops;
  }
}
