import { notEqual } from 'node:assert/strict';
import { EventEmitter } from 'node:events';
import type { JSONOpList } from 'ot-json1';
import { vi } from 'vitest';
import { CollRole, DocBusinessType, workspace_of } from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import type { CollSocket } from '#features/realtime/connection/coll_connection.ts';
import type { ResourceUrls } from '#features/realtime/connection/resource_urls.ts';
import { CollSession, type EditorPage } from '#features/realtime/session/coll_session.ts';
import { type MemberSocket, Room } from '../../../services/collaboration/room.ts';
import { create_document_tables, SharedDocument } from '../../../services/collaboration/shared_document.ts';
import { Database } from '../../../services/database.ts';
import { type Connection, type Event, Line, sent } from './line.ts';

/** All that follows at once. */
const settle = () => new Promise(setImmediate);
/** Without presence. */
export const lasting = (doc?: object | null): ProjectDocument =>
  sent({ ...(doc as ProjectDocument), extra: undefined });

// The room would have a version saved.
vi.stubGlobal('setTimeout', () => undefined);

/** No two moments are the same, and each run has the same ones. */
let now = 0;
vi.stubGlobal(
  'Date',
  class extends Date {
    static override now = () => ++now;
  },
);

/** So many events in a row that they go round in a circle. */
const NEVER_ENDS = 20_000;

const db = new Database(':memory:');
create_document_tables(db);
let works = 0;

/**
 * The room of a work and the sessions of its editors, without sockets, pages and time. All that is to happen waits in one
 * queue: the same steps give the same run, and the line can be cut before and after each of them.
 */
export class OneProcess {
  private readonly work_id = ++works;
  readonly friends: Friend[] = [];
  readonly events: Event[] = [];
  room!: Room;

  /** Other servers don't: then nobody knows what became of a message whose answer was lost. */
  readonly names_answers: boolean;

  /** Without a document, one is still to share its own. */
  constructor(doc?: object, names_answers = true) {
    this.names_answers = names_answers;
    if (doc) new SharedDocument(db, this.work_id).replace(doc);
    this.start_room();
  }

  start_room() {
    this.room = new Room({ db, url: '', folder: '' }, this.work_id, () => this.start_room());
  }

  /** The services end and start again: nobody is told. */
  restart() {
    for (const { line } of this.friends) line?.lose();
    this.start_room();
  }

  /** As it is stored. */
  get document() {
    return lasting(new SharedDocument(db, this.work_id).doc);
  }

  /** Lets the oldest event happen, or that of one lane: a friend's page, or one way of their line. */
  async next(lane = this.events[0]?.lane) {
    const index = this.events.findIndex((event) => event.lane === lane);
    if (index >= 0) this.events.splice(index, 1)[0]?.run();
    await settle();
  }

  /** Lets everything happen. */
  async calm_down() {
    let count = 0;
    do {
      await this.next();
      if (++count > NEVER_ENDS) throw new Error(`It never comes to rest: ${this.events.map(({ name }) => name)}`);
    } while (this.events.length > 0);
  }
}

/** An editor whose page does everything as soon as it is its turn. */
export class Friend {
  readonly user_id: number;
  readonly name: string;
  readonly store = new ProjectDocAdapter();
  session!: CollSession;
  /** What the user was told and asked. */
  readonly heard: string[] = [];
  /** What could be saved to a file when others had changed the same, and what was to stay in the project. */
  readonly offers: { open: ProjectDocument; kept: ProjectDocument[] }[] = [];
  /** Of styles without a URL. */
  images: Record<string, string> = {};
  private uploaded: ResourceUrls = new Map();
  /** What is drawn goes up before it is written into the document. */
  is_live = false;
  /** Until edits go out again: another object each time. */
  offline?: object = {};
  has_no_storage = false;
  /** Otherwise another document of the work cannot be opened. */
  is_found = true;
  selected = '';
  locks: string[] = [];
  /** The scripts in which others work: the page lets nobody else do so. */
  held: string[] = [];
  /** What is edited reaches into scripts that are not shown, as the removal of a variable does: it takes no lock. */
  is_elsewhere = false;
  private readonly process: OneProcess;
  private readonly busy = new EventEmitter();
  /** Since the first join. */
  line: Line | undefined;
  is_open = false;
  /** The loader covers the editor. */
  is_loading = false;
  is_running = false;

  /** Once the other window of the same user is there again. */
  is_gone = false;
  private readonly is_second: boolean;

  /** `doc` is open already. With `user_id`, it is a second window. */
  constructor(process: OneProcess, doc?: ProjectDocument, user_id?: number) {
    this.process = process;
    const count = process.friends.push(this);
    this.is_second = user_id !== undefined;
    this.user_id = user_id ?? count;
    this.name = `${String.fromCharCode(96 + this.user_id)}${this.is_second ? count : ''}`;
    // It has no effects, so that it can follow anything.
    this.store.can_follow = () => true;
    if (doc) this.show(doc);
  }

  private show(doc: ProjectDocument) {
    this.is_open = true;
    this.selected = doc.theatre.scenes_order[0] ?? '';
    this.store.createDocFromTPX(doc, true);
  }

  /** The open one, with the images that have no URL yet. */
  get document() {
    const doc = this.store.getDoc() as ProjectDocument;
    const styles = { ...doc.theatre.styles };
    for (const [id, image] of Object.entries(this.images))
      if (styles[id]?.url === '') styles[id] = { ...styles[id], url: image };
    return { ...doc, theatre: { ...doc.theatre, styles } };
  }

  /** Whether nothing is left to do, except for what is on its way to others. */
  get is_in_step() {
    const { is_started, next_step } = this.session.connection;
    const is_asked = this.process.events.some(({ name }) => name === 'has a copy');
    return is_started && !next_step && !this.is_loading && !is_asked;
  }

  /** Goes back to an older version, for everybody. */
  restore(doc: ProjectDocument) {
    this.show(doc);
    void this.session.updateServerDoc(true, DocBusinessType.RESTORE_HISTORY_VERSION);
  }

  /** Opens the work, shares the open one, or reconnects. */
  join(earlier = this.session as CollSession | undefined) {
    this.set_busy({ is_loading: true });
    this.session = new CollSession('1', this.page(), earlier);
    void this.session.has_opened.then(() => this.set_busy({ is_loading: false }));
    this.session.connection.socket.on('svr_repeat_connect', () => this.give_way());
  }

  /** The same user has opened the work in another window, and later goes on with the first. */
  private give_way() {
    this.session.closeSocket();
    this.heard.push('other window');
    if (this.is_second) this.leave();
    else this.later('joins again', () => this.go_on_here());
  }

  private go_on_here() {
    this.session.connection.take_over();
    this.join();
  }

  private leave() {
    this.is_gone = true;
    if (this.session.has_unsent_edits && this.is_open) this.note_offer(undefined);
    this.close_page();
  }

  /** Reloads the page. */
  reload() {
    this.close_page();
    this.store.clearDoc();
    this.join();
  }

  private close_page() {
    this.session.end();
    const { events } = this.process;
    const of_page = ['page', 'uploads'].map((lane) => `${this.name} ${lane}`);
    events.splice(0, events.length, ...events.filter(({ lane }) => !of_page.includes(lane)));
    this.is_open = false;
    this.is_running = false;
  }

  /** Leaves for another work, which does not open, and gives the way back. */
  try_another_work() {
    const left = this.session;
    this.session = new CollSession('2', { ...this.page(), is_open: () => false }, left);
    return () => {
      this.session.end();
      this.join(left);
    };
  }

  private set_busy(change: { is_loading?: boolean; is_running?: boolean }) {
    Object.assign(this, change);
    queueMicrotask(() => this.busy.emit('change'));
  }

  run(is_running: boolean) {
    this.set_busy({ is_running });
  }

  private later(name: string, run: () => void, lane = 'page') {
    this.process.events.push({ lane: `${this.name} ${lane}`, name, run });
  }

  /** Until the page is done with something. */
  private work<T>(name: string, result: () => T, lane?: string) {
    return new Promise<void>((done) => this.later(name, done, lane)).then(result);
  }

  private page(): EditorPage {
    const { store, heard } = this;
    return {
      store,
      connect: ({ editor_id, since }) => {
        const { events } = this.process;
        this.line = new Line({ name: this.name, events, enter: (connection) => this.enter(connection, editor_id) });
        this.line.io.opts.query = { since };
        return this.line as unknown as CollSocket;
      },
      is_open: () => this.is_open,
      is_busy: () => this.is_loading || this.is_running,
      on_busy_change: (listener) => {
        this.busy.on('change', listener);
        return () => this.busy.off('change', listener);
      },
      keeps_selection: ({ theatre }) => this.selected in theatre.actors || this.selected in theatre.scenes,
      open_document: async (doc) => {
        heard.push('load');
        this.set_busy({ is_loading: true });
        await this.work('replaces the document', () => this.show(doc));
        await this.work('has loaded', () => this.set_busy({ is_loading: false }));
        return 'shared';
      },
      open_saved_copy: () => Promise.reject(new Error('There is a shared document.')),
      upload_resources: () => {
        const styles = Object.values((store.getDoc() as ProjectDocument).theatre.styles);
        const urls = styles.map(
          ({ id, url }) => [id, { url: url || `uploaded ${this.images[id] ?? id}`, cdn_url: '' }] as const,
        );
        // It takes its time, whatever becomes of the line.
        return this.work(
          'has uploaded',
          () => {
            if (this.has_no_storage) return undefined;
            this.uploaded = new Map(urls);
            return this.uploaded;
          },
          'uploads',
        );
      },
      set_resource_urls: (urls) => this.set_urls(urls),
      make_shareable: () => {
        this.set_urls(this.uploaded);
        const extra = { current_drag: '' as const, current_toolbox: '', user_state: {} };
        store.setDoc(sent({ ...(store.getDoc() as ProjectDocument), extra }));
      },
      offer_local_save: async () => {
        heard.push('keep a copy?');
        const { connection } = this.session;
        // What it is about may come back, and go again, before the answer.
        const { document: kept } = connection;
        await this.work('has a copy', () => this.note_offer(kept, connection.document));
      },
      show_connection: (state) => {
        this.is_live = state === 'connected' || state === 'uploading';
        this.offline = state === 'connected' ? undefined : (this.offline ?? {});
      },
      publish_presence: () => this.publish_presence(),
      tell: (notice) => heard.push(notice),
      warn: (failure, error) => {
        heard.push(error ? String(error) : failure);
        this.later('reconnects', () => this.join());
      },
      reload: (is_older_version) => {
        heard.push(is_older_version ? 'older version' : 'other document');
        this.set_busy({ is_running: false });
        return this.work('opens it', () => this.is_found && this.join());
      },
      watch_locks: () => ({
        apply_lock_list: (locks) => {
          this.locks = locks.map(({ id }) => id);
          this.held = locks.flatMap(({ id, user_id }) => (Number(user_id) === this.user_id ? [] : id));
        },
        is_own: (id) => this.locks.includes(id) && !this.held.includes(id),
        claim: (ops) => (this.is_elsewhere ? undefined : ops.map(workspace_of).find(Boolean)),
        stop() {},
      }),
      ops_to_share: (ops) => ops.filter((op) => op !== null && op !== undefined),
    };
  }

  private set_urls(urls: ResourceUrls) {
    const doc = this.store.getDoc() as ProjectDocument;
    const styles = { ...doc.theatre.styles };
    for (const [id, url] of urls) if (styles[id]) styles[id] = { ...styles[id], ...url };
    this.store.setDoc({ ...doc, theatre: { ...doc.theatre, styles } });
  }

  private note_offer(...kept: (ProjectDocument | undefined)[]) {
    this.offers.push({ open: this.document, kept: kept.map((doc) => doc ?? this.process.document) });
  }

  private publish_presence() {
    const id = String(this.user_id);
    const r = this.store.getDoc()?.extra?.user_state[id] && { r: true };
    this.edit(['extra', 'user_state', id, { ...r, i: { current_entity: this.selected } }]);
  }

  select(entity_id: string) {
    this.selected = entity_id;
    this.publish_presence();
  }

  go_offline() {
    if (this.line) this.line.is_out_of_reach = true;
    this.line?.lose(true);
  }

  go_online() {
    if (this.line) this.line.is_out_of_reach = false;
    this.line?.connect();
  }

  /** Ends the test when the store refuses it, which a user would only see as nothing happening. */
  edit(...ops: JSONOpList[]) {
    const before = this.store.getDoc();
    this.store.applyOpFromIDE(ops);
    if (before && ops.length > 0) notEqual(this.store.getDoc(), before);
  }

  private enter(connection: Connection, id: string) {
    const since = this.line?.io.opts.query.since;
    const editor_id = this.process.names_answers ? id : undefined;
    const user = { coll_user_id: this.user_id, nickname: '', avatar_url: '', role: CollRole.Author };
    this.process.room.join(connection as unknown as MemberSocket, user, editor_id, since);
  }
}
