import type { Doc, JSONOpList } from 'ot-json1';
import {
  AckCode,
  add_the_same,
  apply_ops,
  deletes_work,
  type EditLock,
  is_lasting,
  rebase,
  type StoredAnswer,
  workspace_of,
} from '#coll';
import { type Database, migrate, transaction } from '../database.ts';
import { check_project, type SharedProject } from './document_shape.ts';
import { have_met_in_parameters } from './functions.ts';

/**
 * In characters. The operations since a snapshot may take as much as the snapshot itself, so that writing snapshots costs
 * no more than writing them; and not so much that opening the document takes long.
 */
const MAX_LOG_LENGTH = 1e6;

/** Each change is moved past each newer one. So many take a second; an editor that joins again has seen all. */
const MAX_PAIRS = 1e5;

/** One operation may hold thousands. */
const count_changes = (part: unknown): number =>
  Array.isArray(part)
    ? part.reduce<number>((sum, inner) => sum + count_changes(inner), 0)
    : Number(typeof part === 'object');

export const create_document_tables = (db: Database) =>
  migrate(db, 'shared_documents', [
    `create table shared_documents(work_id integer primary key references works(id), doc text not null);
     create table shared_operations(id integer primary key, work_id integer not null, ops text not null);
     create index operations_by_work on shared_operations(work_id)`,
    // Works with edits that no version in their history has.
    'create table unsaved_works(work_id integer primary key references works(id))',
    'alter table shared_documents add column restored_at integer not null default 0',
    // An editor that was cut off asks what became of its last message. There is a row for each that has changed a work.
    `create table last_answers(work_id integer, editor_id text, id text not null, code integer not null,
       primary key(work_id, editor_id))`,
  ]);

/** Names a message, so that it counts once however often the connection breaks. */
type MessageName = { editor_id?: string; id?: string };

type WorkspaceLock = Pick<EditLock, 'id' | 'is_brief'>;

/** `extra` says who is where: it lasts as long as somebody is connected, and is never stored. */
const with_fresh_extra = (doc: object) => ({
  ...doc,
  extra: { current_drag: '', current_toolbox: '', user_state: {} },
});

/** As bytes: SQLite's binding converts a long text character by character. */
export const to_file = (doc: SharedProject) => Buffer.from(JSON.stringify({ ...doc, extra: undefined }));

const apply = (doc: object, ops: JSONOpList[]) => apply_ops(doc as Doc, ops) as object;

/** With all messages that leave a project which can be opened; nothing when even the snapshot is none. */
function last_good_state(snapshot: object, messages: JSONOpList[][]) {
  let doc: SharedProject | undefined;
  for (const ops of [[], ...messages]) {
    try {
      doc = check_project(apply(doc ?? snapshot, ops));
    } catch {
      if (!doc) return undefined;
    }
  }
  return doc;
}

/**
 * The document of a co-edited work: on disk a snapshot and the operations since. Revisions count from the moment in
 * which it is opened, since whoever joins gets the whole document.
 */
export class SharedDocument {
  doc: SharedProject | undefined;
  /** When the author last put an older version in its place; 0 for never. */
  restored_at = 0;
  /** Who may change the scripts of a scene or actor, by its id. */
  readonly locks = new Map<string, number>();

  private readonly db: Database;
  private readonly work_id: number;
  /** The operations that a member may not have seen yet, and the revision before them. */
  private history: JSONOpList[] = [];
  private first = 0;
  /** The revision after the last change of each workspace. */
  private readonly edited_at = new Map<string, number>();
  private snapshot_length = 0;
  /** Of the operations since. */
  private log_length = 0;

  constructor(db: Database, work_id: number) {
    this.db = db;
    this.work_id = work_id;
    const snapshot = db.get('select doc, restored_at from shared_documents where work_id = ?', work_id);
    if (!snapshot) return;
    this.restored_at = Number(snapshot.restored_at);
    const log = db
      .all('select ops from shared_operations where work_id = ? order by id', work_id)
      .map(({ ops }) => String(ops));
    const messages = log.map((ops): JSONOpList[] => JSON.parse(ops));
    const stored: object = JSON.parse(String(snapshot.doc));
    this.snapshot_length = String(snapshot.doc).length;
    this.log_length = log.join('').length;
    try {
      this.doc = check_project(with_fresh_extra(apply(stored, messages.flat())));
    } catch (error) {
      console.error(`The shared document of work ${work_id} is damaged and goes back to its last good state:`, error);
      this.doc = last_good_state(with_fresh_extra(stored), messages);
      const { doc } = this;
      if (doc) transaction(db, () => this.store_snapshot(doc));
    }
  }

  get revision() {
    return this.first + this.history.length;
  }

  scripts_of(entity_id: string) {
    return (this.doc?.theatre.actors[entity_id] ?? this.doc?.theatre.scenes[entity_id])?.block_data_json as
      | Doc
      | undefined;
  }

  /** To the last message of an editor that was stored. */
  last_answer(editor_id: string): StoredAnswer | null {
    const key = [this.work_id, editor_id];
    const row = this.db.get('select id, code from last_answers where work_id = ? and editor_id = ?', key);
    return row && { id: String(row.id), code: Number(row.code) };
  }

  replace(uploaded: object, is_older_version = false, name: MessageName = {}) {
    const doc = check_project(with_fresh_extra(uploaded));
    const restored_at = is_older_version ? Date.now() : this.restored_at;
    transaction(this.db, () => {
      this.store_snapshot(doc, restored_at);
      this.store_answer(name, AckCode.Ok);
    });
    this.restored_at = restored_at;
    this.doc = doc;
    this.history = [];
    this.first = 0;
    this.locks.clear();
    this.edited_at.clear();
  }

  /** Every member has seen the operations up to this revision. */
  forget_before(revision: number) {
    this.history.splice(0, revision - this.first);
    this.first = Math.max(this.first, revision);
  }

  /**
   * Takes operations that a user made at revision `base`. Those on the locked workspace are refused when somebody else
   * holds it or has edited it since. Throws, and changes nothing, when the rest do not fit or cannot be stored.
   */
  submit(user_id: number, base: number, sent: JSONOpList[], lock?: WorkspaceLock, name: MessageName = {}) {
    if (!this.doc || base < this.first || base > this.revision) throw new Error('Unknown revision.');
    const since = this.history.slice(base - this.first);
    if (count_changes(sent) * count_changes(since) > MAX_PAIRS) throw new Error('Too much has changed since.');
    if (add_the_same(sent, since)) throw new Error('Somebody has brought it back already.');
    const is_refused = lock !== undefined && this.is_refused(user_id, base, lock);
    const allowed = is_refused ? sent.filter((op) => workspace_of(op) !== lock.id) : sent;
    const ops = since.reduce<JSONOpList[]>((own, theirs) => {
      // The sender joins again, and learns what has come about meanwhile.
      if (own.some((op) => deletes_work(op, theirs)))
        throw new Error('Somebody has gone on with what would be deleted.');
      return rebase(own, theirs).own;
    }, allowed);
    const doc = check_project(apply(this.doc, ops));
    // Of two who change its parameters, one operation is dropped above.
    if (have_met_in_parameters(doc, allowed, since))
      throw new Error('Somebody has given a function this name or other parameters already.');
    if (sent.some(is_lasting))
      transaction(this.db, () => {
        this.store(doc, ops.filter(is_lasting));
        // Whoever is cut off before hearing what has given way joins it with the others' edits, as if none had arrived.
        const has_all = ops.length === allowed.length;
        if (has_all) this.store_answer(name, is_refused ? AckCode.WorkspaceReplaced : AckCode.Ok);
      });
    this.doc = doc;
    for (const op of ops) this.history.push(op);
    const edited = new Set(ops.flatMap((op) => workspace_of(op) ?? []));
    for (const id of edited) this.edited_at.set(id, this.revision);
    if (lock && !lock.is_brief && edited.has(lock.id)) this.locks.set(lock.id, user_id);
    return { ops, is_refused };
  }

  private is_refused(user_id: number, base: number, { id, is_brief }: WorkspaceLock) {
    const holder = this.locks.get(id);
    if (holder === user_id) return false;
    return (holder !== undefined && !is_brief) || (this.edited_at.get(id) ?? 0) > base;
  }

  private store(doc: SharedProject, ops: JSONOpList[]) {
    if (ops.length === 0) return;
    const json = JSON.stringify(ops);
    if (this.log_length + json.length > Math.min(this.snapshot_length, MAX_LOG_LENGTH)) return this.store_snapshot(doc);
    this.db.run('insert into shared_operations(work_id, ops) values(?, ?)', [this.work_id, json]);
    this.log_length += json.length;
  }

  private store_answer({ editor_id, id }: MessageName, code: number) {
    if (!editor_id || !id) return;
    this.db.run('insert or replace into last_answers values(?, ?, ?, ?)', [this.work_id, editor_id, id, code]);
  }

  private store_snapshot(doc: SharedProject, restored_at = this.restored_at) {
    const json = to_file(doc);
    this.db.run('insert or replace into shared_documents(work_id, doc, restored_at) values(?, cast(? as text), ?)', [
      this.work_id,
      json,
      restored_at,
    ]);
    this.db.run('delete from shared_operations where work_id = ?', this.work_id);
    this.snapshot_length = json.length;
    this.log_length = 0;
  }
}
