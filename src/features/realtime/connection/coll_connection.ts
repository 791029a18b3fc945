import { io, type Socket } from 'socket.io-client';
import { v4 as new_id } from 'uuid';
import {
  AckCode,
  type ClientEvents,
  type ConnectionQuery,
  changes_between,
  DocBusinessType,
  Force,
  is_lasting,
  type JoinAck,
  type LockEntry,
  LockType,
  type OperationAck,
  type ServerEvents,
  SOCKET_PATH,
  type StoredAnswer,
} from '#coll';
import type { Lost } from '#document/merge/merge.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import type { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import { between_edits } from '#plyk';
import { type Edit, OtClient } from './ot_client.ts';
import type { ResourceUrls } from './resource_urls.ts';
import { shared_ops } from './shared_ops.ts';

/** With more operations than this held back during a run or a load, the document is opened anew. */
const MAX_SERVER_OP_BUFFER = 100;

/** A friend who is at work may be quicker a few times. */
const MAX_REFUSALS = 4;

/** Ms that an edit may go without an answer before its connection counts as lost. Missing pings would show it later. */
const ANSWER_LIMIT = 45_000;

export type CollSocket = Socket<ServerEvents, ClientEvents>;

/** A socket that reconnects by itself. */
export const open_socket = (url: string, query: ConnectionQuery): CollSocket =>
  io(url, {
    path: SOCKET_PATH,
    query: { ...query, stag: 1 },
    transports: ['websocket'],
    upgrade: false,
    forceNew: true,
  });

/** What the editor does when something happens on the socket. */
export type CollCallbacks = {
  /** Whether the store's document is that of the work. */
  is_open(): boolean;
  /** A program runs or a project loads: the document must stay as it is. */
  is_busy(): boolean;
  /** `next_step` tells what there is to do. */
  onJoinSuccess(is_renewal: boolean): void;
  /** While the connection was lost, the author has gone back to an older version. */
  onRestoredMeanwhile(): void;
  onJoinError(): void;
  /** Edits reach the others from now on. */
  onReady(): void;
  /** Another member has uploaded a document, or was quicker to. Nothing is exchanged any more. */
  onDocReplaced(business_type?: number): void;
  onTooFarBehind(): void;
  /** A co-editor was quicker, and edits of the user gave way. `next_step` tells whether to ask. */
  onEditsLost(): void;
  /** In a renewal, the editor joins again at once: the user need not hear of it. */
  onDisconnect(is_renewal: boolean): void;
  onReconnectAttempt(): void;
  onUploadError(): void;
  onServerApplyOpError(): void;
  onClientApplyOpError(error: unknown): void;
  onLocks(locks: LockEntry[]): void;
  /** Whether nobody but the user may change these scripts. */
  holds_lock(entity_id: string): boolean;
};

/** The store's document is to become the shared one. */
type Upload = {
  /** Without `force` only if the server has none. */
  force: boolean;
  business_type?: number;
  /** As it was last saved: the user has nothing to lose with it. */
  is_saved_copy: boolean;
  /** Since it is under way. */
  id?: string;
};

/** What is known of a work. It outlasts connections, and sessions in which the work stays open. */
class WorkState {
  readonly editor_id = new_id();
  client: OtClient | undefined;
  upload: Upload | undefined;
  /** The open document has changes that will not reach the server by themselves. */
  has_lost_edits = false;
  /** Of the latest join. Unset when the user knows of a change since, or has made it. */
  restored_at: number | undefined;
  /** When the user has gone on here, and not in another window. */
  since: number | undefined;
  /** The open document when the last session left. */
  left_with: ProjectDocument | null = null;
  /** Ends the wait for a load that was under way then. */
  stop_waiting = () => {};
  /** The open document is too far behind to follow. */
  must_open = false;
  /** What came while there was no connection may be too much for it, too. */
  must_catch_up = false;
  /** So often has the server refused the latest edits. */
  refusals = 0;
}

/** Keeps a document store in step with a co-edited work. */
export class CollConnection {
  /** For the events about members; operations and locks are this class's business. */
  readonly socket: CollSocket;

  private readonly store: ProjectDocAdapter;
  private readonly callbacks: CollCallbacks;
  private readonly work: WorkState;
  private has_ever_joined = false;
  /** The server has taken this editor in, and tells what happens. */
  is_joined = false;
  /** Edits go out. */
  is_started = false;
  private was_busy = false;
  /** This editor has ended the last connection itself, to join again. */
  private is_renewal = false;

  /** `earlier` was connected to the same work, and its document is still open. */
  constructor(
    work_id: string,
    connect: (query: ConnectionQuery) => CollSocket,
    store: ProjectDocAdapter,
    callbacks: CollCallbacks,
    earlier?: CollConnection,
  ) {
    this.store = store;
    this.callbacks = callbacks;
    this.work = earlier?.work ?? new WorkState();
    if (earlier) this.take_unseen_edits();
    const { editor_id, since } = this.work;
    const socket = connect({ work_id, editor_id, since });
    this.socket = socket;
    socket.on('connect', () => socket.emit('join', Number(work_id)));
    socket.on('connect_error', () => {
      if (!this.has_ever_joined) return callbacks.onJoinError();
      if (!this.is_renewal) return;
      this.is_renewal = false;
      callbacks.onDisconnect(false);
    });
    socket.on('disconnect', (reason) => {
      this.is_renewal = reason === 'io client disconnect';
      this.interrupt();
      callbacks.onDisconnect(this.is_renewal);
    });
    // Told once: attempts follow each other so closely that their notices would cover the editor for good.
    socket.io.on('reconnect_attempt', (attempt) => attempt === 1 && callbacks.onReconnectAttempt());
    socket.on('join_ack', (answer) => this.joined(answer));
    socket.on('set_doc_ack', ({ code }) => this.uploaded(code));
    socket.on('set_doc_relay', ({ business_type }) => {
      // The own upload came after it.
      if (this.is_uploading) return;
      this.stop();
      this.work.restored_at = undefined;
      callbacks.onDocReplaced(business_type);
    });
    socket.on('operation_ack', (ack) => this.is_uploading || this.acknowledged(ack));
    socket.on('operation_relay', (relay) => {
      if (this.is_uploading) return;
      this.take_locks(relay.lock);
      this.guard((client) => client.applyServer(relay, callbacks.holds_lock), String(relay.user_id));
    });
    socket.on('svr_unlock', ({ lock }) => this.take_locks(lock));
    socket.on('unlock_ack', ({ code, lock }) => code === AckCode.Ok && this.take_locks(lock));
  }

  private get is_uploading() {
    return this.work.upload?.id !== undefined;
  }

  /** The document has changes that the server may never get, or has not acknowledged yet. */
  get has_unsent_edits() {
    const { has_lost_edits, upload, client } = this.work;
    return has_lost_edits || upload !== undefined || (client?.has_unsent_edits ?? false);
  }

  /** The id of the message that the server has not answered yet. */
  get unanswered() {
    return this.is_started ? this.work.client?.unanswered : undefined;
  }

  /** What is left to do until the open document and the shared one are in step. */
  get next_step() {
    const { client, upload, must_open } = this.work;
    if (!this.is_joined || this.is_uploading) return undefined;
    if (upload) return 'share';
    if (!client) return undefined;
    if (!client.is_open) return 'open';
    // Made offline, images and sounds may have no URL yet. Another document would make the editor forget them.
    if (!this.is_started && client.unsent_resources.size > 0) return 'upload_resources';
    if (must_open) return 'open';
    if (!this.is_started) return 'start';
    return this.must_wait ? 'catch_up' : undefined;
  }

  /** Until the user has been asked, or the session has looked. */
  private get must_wait() {
    const { must_open, must_catch_up } = this.work;
    return must_open || must_catch_up || this.lost === 'work';
  }

  /** What of the user's edits had to give way to those of others. Work is in the open document alone. */
  get lost(): Lost {
    const { has_lost_edits, client } = this.work;
    return has_lost_edits ? 'work' : (client?.lost ?? 'nothing');
  }

  /** The user has heard of it, and has kept a copy of work or let it go. */
  forget_lost() {
    const { work } = this;
    work.must_catch_up ||= this.lost === 'work';
    work.has_lost_edits = false;
    work.client?.forget_lost();
  }

  /** The shared document with the user's edits. */
  get document() {
    return this.work.client?.document;
  }

  /** Gives the document that the store is to hold. It follows the others only with this very object in it. */
  open() {
    return this.work.client?.open();
  }

  /** The store has another document. Tells whether it is the one that was to be opened. */
  has_opened(doc: object | null) {
    const { work } = this;
    if (!work.client?.has_opened(doc)) return false;
    work.has_lost_edits = false;
    work.must_open = false;
    work.must_catch_up = false;
    if (this.next_step !== 'upload_resources') this.start();
    return true;
  }

  /**
   * Instead of opening the document, follows what the others have done, step by step: whoever is typing goes on. Tells
   * whether that is possible.
   */
  catch_up() {
    const { client } = this.work;
    if (!client?.is_open || !this.store.can_follow(client.lacking_ops)) return false;
    this.work.must_catch_up = false;
    this.applyBufferOperation();
    return true;
  }

  get unsent_resources() {
    return this.work.client?.unsent_resources ?? new Map<string, string>();
  }

  /** `made_for` were the unsent resources when their upload began. Gives the URLs that the open document lacks. */
  add_urls(urls: ResourceUrls, made_for: ReadonlyMap<string, string>): ResourceUrls {
    return this.work.client?.add_urls(urls, made_for) ?? new Map();
  }

  /** From now on, the open document follows the others, and they get the user's edits. */
  start() {
    const { client } = this.work;
    if (!client?.is_open) return;
    if (this.is_joined) {
      this.is_started = true;
      this.send_next();
      this.callbacks.onReady();
    }
    this.applyBufferOperation();
  }

  /** The store's document is not the shared one any more, and its edits will not become so by themselves. */
  stop() {
    const { work } = this;
    work.has_lost_edits ||= work.client?.has_unsent_edits ?? false;
    work.client = undefined;
    work.must_open = false;
    work.must_catch_up = false;
    work.refusals = 0;
    this.is_started = false;
  }

  /** Nobody tells what is edited until another session goes on, at once or after an attempt to join another work. */
  leave() {
    const { work, store } = this;
    work.left_with = store.getDoc();
    work.stop_waiting = store.observe({
      edited() {},
      replaced: (doc) => {
        work.stop_waiting();
        if (this.has_opened(doc)) work.left_with = store.getDoc();
      },
    });
  }

  private take_unseen_edits() {
    this.work.stop_waiting();
    const ops = shared_ops(changes_between(this.work.left_with, this.store.getDoc())).filter(is_lasting);
    if (ops.length > 0) this.submit({ ops });
  }

  /** No session will go on. */
  lose_track() {
    this.work.stop_waiting();
    this.stop();
    this.work.has_lost_edits = true;
  }

  /** The next join takes the work over from another window of the user. */
  take_over() {
    this.work.since = undefined;
  }

  close() {
    this.interrupt();
    this.socket.off().io.off('reconnect_attempt');
    this.socket.close();
  }

  /** Local operations that the document holds already. */
  submit(edit: Edit) {
    const { work } = this;
    if (work.client?.is_open) work.client.applyClient(edit);
    else work.has_lost_edits ||= edit.ops.some(is_lasting);
    // The lists of one command travel together: a lost connection must not leave half of it with the others.
    queueMicrotask(() => this.send_next());
  }

  /** Has the store's document become the shared one, now or after the next join. */
  plan_upload(force = false, business_type?: number) {
    if (business_type === DocBusinessType.RESTORE_HISTORY_VERSION) this.work.restored_at = undefined;
    const is_saved_copy = this.work.upload?.is_saved_copy ?? !this.callbacks.is_open();
    this.work.upload = { force, business_type, is_saved_copy };
  }

  /** Sends the document of which `next_step` says that it is to be shared. */
  updateServerDoc() {
    const { work, store, socket } = this;
    const doc = store.getDoc();
    if (this.next_step !== 'share' || !work.upload || !doc) return;
    const { force, business_type } = work.upload;
    const id = new_id();
    this.stop();
    const is_saved_copy = work.upload.is_saved_copy && !work.has_lost_edits;
    work.has_lost_edits = false;
    work.client = new OtClient(doc, 0, doc);
    work.upload = { force, business_type, is_saved_copy, id };
    socket.emit('set_doc', { id, doc, force: force ? Force.Yes : Force.No, business_type });
  }

  /** Gives a lock back, unless edits that need it are still under way. */
  release_lock(entity_id: string) {
    if (!this.socket.connected || this.work.client?.needs_lock(entity_id)) return;
    this.socket.emit('unlock', { type: LockType.WorkSpace, id: entity_id });
  }

  /** Once the user holds no block: that one fits the document from which it was taken. */
  applyBufferOperation(user_id?: string) {
    between_edits(() => this.follow_others(user_id));
  }

  /** Lets the open document have what it lacks, unless the editor is busy. Who is where waits for no run or load. */
  private follow_others(user_id?: string) {
    const { work, callbacks } = this;
    const is_busy = callbacks.is_busy();
    const has_waited = this.was_busy && !is_busy;
    this.was_busy = is_busy;
    if (has_waited && !work.must_open && Number(work.client?.lacking_ops.length) > MAX_SERVER_OP_BUFFER) {
      work.must_open = true;
      callbacks.onTooFarBehind();
    }
    try {
      const ops = work.client?.next_change(is_busy || this.must_wait) ?? [];
      if (ops.length > 0) this.store.applyOpFromServer(ops, user_id);
    } catch (error) {
      this.fail(error);
    }
  }

  private joined({ code, data, extra }: JoinAck) {
    if (code !== AckCode.Ok && code !== AckCode.NoDocument) return this.callbacks.onJoinError();
    const { work } = this;
    const { doc, restored_at, since } = data ?? {};
    const was_restored = work.restored_at !== undefined && work.restored_at !== restored_at;
    work.restored_at = restored_at;
    this.has_ever_joined = true;
    work.since = since;
    const { opts } = this.socket.io;
    opts.query = { ...opts.query, since };
    this.is_joined = true;
    this.take_locks(extra?.lock);
    if (was_restored) return this.callbacks.onRestoredMeanwhile();
    if (data && doc) this.take_document({ ...data, doc });
    else {
      this.stop();
      this.plan_upload(work.upload?.force, work.upload?.business_type);
    }
    work.must_catch_up = Boolean(work.client?.lacking_ops.length);
    this.applyBufferOperation();
    this.callbacks.onJoinSuccess(this.is_renewal);
  }

  private take_document(joined: NonNullable<JoinAck['data']> & { doc: object }) {
    const { work } = this;
    if (work.upload && !this.has_arrived(work.upload, joined.last_answer)) return;
    try {
      if (work.client) return work.client.rejoin(joined);
    } catch (error) {
      console.error('The offline edits do not fit the shared document', error);
      this.stop();
    }
    const { doc, revision } = joined;
    const open_doc = this.callbacks.is_open() && this.store.getDoc();
    const is_same = open_doc && !shared_ops(changes_between(doc, open_doc)).some(is_lasting);
    work.client = new OtClient(doc, revision, is_same ? open_doc : undefined);
    if (is_same) work.has_lost_edits = false;
  }

  /** Tells whether the shared document is the one to go on with. */
  private has_arrived({ id, force, business_type, is_saved_copy }: Upload, answer?: StoredAnswer | null) {
    const { work } = this;
    work.upload = undefined;
    if (id !== undefined && answer?.id === id) return true;
    this.stop();
    if (answer === undefined || business_type !== DocBusinessType.RESTORE_HISTORY_VERSION) {
      work.has_lost_edits ||= !force && !is_saved_copy;
      return true;
    }
    // The user has gone back to an older version, and nobody has heard of it.
    this.plan_upload(force, business_type);
    return false;
  }

  private take_locks(locks: LockEntry[] = []) {
    this.callbacks.onLocks(locks);
  }

  private interrupt() {
    this.is_joined = false;
    this.is_started = false;
    this.work.client?.disconnect();
    this.applyBufferOperation();
  }

  private uploaded(code: number) {
    const { upload } = this.work;
    if (!upload?.id) return;
    this.work.upload = undefined;
    if (code === AckCode.Ok) return this.start();
    // A saved copy counts as lost only with what was edited in it.
    this.stop();
    this.work.has_lost_edits ||= !upload.is_saved_copy;
    if (code === AckCode.Reload) return this.callbacks.onDocReplaced();
    this.work.has_lost_edits = true;
    this.callbacks.onUploadError();
  }

  private acknowledged(ack: OperationAck) {
    if (ack.code === AckCode.NotApplied) return this.refused();
    this.work.refusals = 0;
    this.guard((client) => client.serverAck(ack));
    if (ack.lock && this.work.client) this.take_locks(ack.lock);
    this.send_next();
  }

  /**
   * The server takes nothing more before the next join, which brings the edits in line with what they have met there. If
   * they are refused again and again, the user hears of it.
   */
  private refused() {
    const { work } = this;
    work.refusals += 1;
    if (work.refusals > MAX_REFUSALS) {
      this.stop();
      return this.callbacks.onServerApplyOpError();
    }
    work.client?.take_back_message();
    this.renew();
  }

  /** Joins again at once, with what has got no answer. */
  renew() {
    this.socket.disconnect().connect();
  }

  private send_next() {
    const message = this.is_started ? this.work.client?.next_message() : undefined;
    if (!message) return;
    const { id, revision, ops, lock, is_brief } = message;
    this.socket.emit('operation', {
      id,
      revision,
      op: [ops],
      lock: lock ? [{ type: LockType.WorkSpace, id: lock, is_brief }] : [],
    });
    setTimeout(() => this.unanswered === id && this.socket.io.engine.close(), ANSWER_LIMIT);
  }

  private guard(step: (client: OtClient) => void, user_id?: string) {
    const { client } = this.work;
    try {
      if (client) step(client);
    } catch (error) {
      return this.fail(error);
    }
    if (client && this.lost !== 'nothing') this.callbacks.onEditsLost();
    this.applyBufferOperation(user_id);
  }

  private fail(error: unknown) {
    this.stop();
    this.callbacks.onClientApplyOpError(error);
  }
}
