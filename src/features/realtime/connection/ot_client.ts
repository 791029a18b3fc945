import type { Doc, JSONOpList } from 'ot-json1';
import { v4 as new_id } from 'uuid';
import {
  AckCode,
  apply_ops,
  is_lasting,
  is_safe_op,
  type LockEntry,
  type OperationAck,
  type OperationRelay,
  presence_of,
  type StoredAnswer,
  workspace_of,
} from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import type { DocPath } from '#document/store/doc_op.ts';
import { is_contested, places_of, writes_new_blocks } from './changed_places.ts';
import { type Edit, move_all_past, ops_of } from './edit.ts';
import { changes_between, is_same, replacement, value_at } from './missed_changes.ts';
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

const is_relay = (message: Relay | OperationAck): message is Relay => 'ops' in message;
const is_presence = ({ ops }: Change) => ops.every(presence_of);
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
    return apply_ops(this.shared, ops_of(this.pending)) as unknown as ProjectDocument;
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
    if (edits.length > 0) this.sent = { id: new_id(), revision: this.revision, ops: ops_of(edits), lock };
    return this.sent;
  }

  /** Throws when the operations are unsafe or do not fit, as `serverAck` does: nothing can go on from there. */
  applyServer({ op, user_id }: OperationRelay) {
    const ops = op.flat();
    if (!ops.every(is_safe_op)) throw new Error('A relayed operation is malformed.');
    this.inbox.push({ ops, user_id: String(user_id) });
    this.read_inbox();
  }

  serverAck(answer: OperationAck) {
    this.inbox.push(answer);
    this.read_inbox();
  }

  /**
   * In the order in which the messages came: an operation is moved past exactly those that it was on the server. With a
   * lock, only the answer tells which of the own operations these were.
   */
  private read_inbox() {
    const answer = this.inbox.find((message): message is OperationAck => !is_relay(message));
    if (this.sent?.lock && !answer && !this.inbox.every((message) => is_relay(message) && is_presence(message))) return;
    const refused = answer?.code === AckCode.WorkspaceReplaced ? this.drop_locked_ops() : undefined;
    for (const message of this.inbox.splice(0)) {
      if (is_relay(message)) {
        this.shared = apply_ops(this.shared, message.ops);
        this.revision += message.ops.length;
        // The answer's scripts include those of the refused workspace.
        const ops = message.ops.filter((op) => !refused || workspace_of(op) !== refused[2]);
        this.add({ ...message, ops });
      } else {
        this.shared = apply_ops(this.shared, this.sent?.ops ?? []);
        this.revision += message.length;
        this.sent = undefined;
        if (refused) this.replace_scripts(refused, message.current_data?.data.ws_data);
      }
    }
  }

  /** The server has left these out of the message under way. Gives the path of the scripts. */
  private drop_locked_ops() {
    const { sent } = this;
    const locked = sent?.ops.find((op) => workspace_of(op) === sent.lock);
    if (sent) sent.ops = sent.ops.filter((op) => workspace_of(op) !== sent.lock);
    return locked?.slice(0, 4) as DocPath | undefined;
  }

  /** As an operation of the server, which sweeps the edits of those scripts away that still wait. */
  private replace_scripts(path: DocPath, scripts: Doc | undefined) {
    if (!scripts) return;
    const op = replacement(path, true, scripts);
    if (!is_safe_op(op)) throw new Error('The scripts of an answer are malformed.');
    this.add({ ops: [op] });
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
    return new Set(ops_of(this.waiting).map(written_resource).filter(Boolean));
  }

  add_urls(urls: ResourceUrls) {
    for (const edit of this.waiting) edit.ops = edit.ops.map((op) => with_urls(op, urls));
  }

  /**
   * The connection is there again. Tells whether co-editors have changed, or hold, what the user has edited meanwhile:
   * theirs stays.
   */
  rejoin({ revision, doc, last_answer }: Joined, locks: LockEntry[]) {
    const shared = doc as Doc;
    const places = this.settle(last_answer)
      .flatMap(places_of)
      .map((place) => ({ ...place, is_in_list: false }));

    const mine = this.document as unknown as Doc;
    const added_to = this.free_added_scripts(shared);
    const missed = changes_between(this.shared, shared).filter((op) => !added_to.has(workspace_of(op)));
    for (const lock of new Set(this.waiting.map((edit) => edit.lock))) {
      const locked =
        locks.some(({ id }) => id === lock) && ops_of(this.waiting).find((op) => workspace_of(op) === lock);
      const path = locked ? (locked.slice(0, 4) as DocPath) : [];
      const scripts = locked && value_at(shared, path);
      // Sweeps the edits of these scripts away.
      if (scripts) missed.push(replacement(path, scripts, scripts));
    }
    places.push(...ops_of(this.waiting).flatMap(places_of));
    const has_conflict = is_contested(places, missed, mine, shared);

    this.shared = shared;
    this.revision = revision;
    this.add({ ops: missed, is_missed: true });
    for (const path of added_to.values()) {
      const [before, now] = [mine, this.document as unknown as Doc].map((doc) => value_at(doc, path));
      if (before && now && !is_same(before, now)) this.show({ ops: [replacement(path, before, now)], is_missed: true });
    }
    for (const edit of this.waiting) if (!edit.ops.some((op) => workspace_of(op) === edit.lock)) edit.lock = undefined;
    return has_conflict;
  }

  /**
   * Scripts that the user has added apart from all others go with what anybody else does there, so they need no lock.
   * Gives where such scripts are, by actor or scene.
   */
  private free_added_scripts(now: Doc) {
    const added_to = new Map<string | undefined, DocPath>();
    for (const lock of new Set(this.waiting.map((edit) => edit.lock))) {
      const own = ops_of(this.waiting).filter((op) => workspace_of(op) === lock);
      if (!lock || !own[0] || !own.every((op) => writes_new_blocks(op, this.shared) && writes_new_blocks(op, now)))
        continue;
      added_to.set(lock, own[0].slice(0, 4) as DocPath);
      for (const edit of this.waiting) if (edit.lock === lock) edit.lock = undefined;
    }
    return added_to;
  }

  /**
   * Has the message count as arrived or lost that was under way when the connection broke, and gives what the server may
   * have left out. One that does not tell counts as having it all: nothing comes twice, and the user hears of the rest.
   */
  private settle(answer: StoredAnswer | null | undefined): JSONOpList[] {
    const { sent } = this;
    this.sent = undefined;
    if (!sent) return [];
    if (answer !== undefined && answer?.id !== sent.id) {
      this.waiting.unshift({ ops: sent.ops, lock: sent.lock });
      return [];
    }
    this.shared = apply_ops(this.shared, sent.ops);
    if (!answer) return sent.ops;
    return answer.code === AckCode.WorkspaceReplaced ? sent.ops.filter((op) => workspace_of(op) === sent.lock) : [];
  }
}
