import type { Doc, JSONOpList } from 'ot-json1';
import { io, type ManagerOptions, type Socket } from 'socket.io-client';
import {
  AckCode,
  type ClientEvents,
  DocBusinessType,
  Force,
  type JoinAck,
  type LockEntry,
  LockType,
  type OperationAck,
  type ServerEvents,
  SOCKET_PATH,
} from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import type { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import { Exchange } from './exchange.ts';
import { changes_between } from './missed_changes.ts';
import type { Merge, OfflineEdits, ResourceUrls } from './offline_edits.ts';
import type { Edit } from './ot_client.ts';
import { shared_ops } from './shared_ops.ts';

/** What the editor does when something happens on the socket. */
export type CollCallbacks = {
  is_busy(): boolean;
  /** With a shared document: `merge`, put the result in place, and `start`. Without: `updateServerDoc`. */
  onJoinSuccess(has_document: boolean): void;
  /** While the connection was lost, the author has gone back to an older version. */
  onRestoredMeanwhile(): void;
  onJoinError(): void;
  /** Edits reach the others from now on. */
  onReady(): void;
  /** Another member has uploaded a document, or was quicker to. Nothing is exchanged any more. */
  onDocReplaced(business_type?: number): void;
  onTooFarBehind(): void;
  /** A co-editor was quicker: the latest edits of some scripts give way to theirs. */
  onScriptsReplaced(): void;
  onDisconnect(): void;
  onReconnectAttempt(): void;
  onUploadError(): void;
  onServerApplyOpError(): void;
  onClientApplyOpError(error: unknown): void;
  onLocks(locks: LockEntry[]): void;
};

type Target = { url: string; work_id: string; socket_options?: Partial<ManagerOptions> };

/** Keeps a document store in step with a co-edited work, over a socket that reconnects by itself. */
export class CollConnection {
  /** For the events about members; operations and locks are this class's business. */
  readonly socket: Socket<ServerEvents, ClientEvents>;

  private readonly adapter: ProjectDocAdapter;
  private readonly callbacks: CollCallbacks;
  private exchange: Exchange | undefined;
  private is_uploading = false;
  private has_joined = false;
  private locks: LockEntry[] = [];
  /** Puts the document of a new join in place, once the program has stopped. */
  private enter: (() => void) | undefined;
  /** Since the connection was lost, as long as it is known what the server had then. */
  private offline: OfflineEdits | undefined;
  /** The document has changes that will not reach the server by themselves. */
  private has_lost_edits = false;
  /** Of the latest join. Unset when the user knows of a change since, or has made it. */
  private restored_at: number | undefined;

  /** `earlier` was connected to the same work, and its document is still open. */
  constructor(
    { url, work_id, socket_options }: Target,
    adapter: ProjectDocAdapter,
    callbacks: CollCallbacks,
    earlier?: CollConnection,
  ) {
    this.adapter = adapter;
    this.callbacks = callbacks;
    this.offline = earlier?.offline;
    this.has_lost_edits = earlier?.has_lost_edits ?? false;
    this.restored_at = earlier?.restored_at;
    const socket: typeof this.socket = io(url, {
      path: SOCKET_PATH,
      query: { work_id, stag: 1 },
      transports: ['websocket'],
      upgrade: false,
      forceNew: true,
      ...socket_options,
    });
    this.socket = socket;
    socket.on('connect', () => socket.emit('join', Number(work_id)));
    socket.on('connect_error', () => this.has_joined || callbacks.onJoinError());
    socket.on('disconnect', () => {
      this.interrupt();
      callbacks.onDisconnect();
    });
    // Told once: attempts follow each other so closely that their notices would cover the editor for good.
    socket.io.on('reconnect_attempt', (attempt) => attempt === 1 && callbacks.onReconnectAttempt());
    socket.on('join_ack', (answer) => this.joined(answer));
    socket.on('set_doc_ack', ({ code }) => this.uploaded(code));
    socket.on('set_doc_relay', ({ business_type }) => {
      // The own upload came after it.
      if (this.is_uploading) return;
      this.stop();
      this.restored_at = undefined;
      callbacks.onDocReplaced(business_type);
    });
    socket.on('operation_ack', (ack) => this.is_uploading || this.acknowledged(ack));
    socket.on('operation_relay', (relay) => {
      if (this.is_uploading) return;
      this.take_locks(relay.lock);
      this.guard((exchange) => exchange.take_relay(relay));
    });
    socket.on('svr_unlock', ({ lock }) => this.take_locks(lock));
    socket.on('unlock_ack', ({ code, lock }) => code === AckCode.Ok && this.take_locks(lock));
  }

  /** The document has changes that the server may never get, or has not acknowledged yet. */
  get has_unsent_edits() {
    const { has_lost_edits, is_uploading, exchange, offline } = this;
    return has_lost_edits || is_uploading || exchange?.has_pending_edits || offline?.has_edits || false;
  }

  get is_started() {
    return this.exchange?.is_started ?? false;
  }

  /** Made offline, images and sounds may have no URL yet. */
  get has_offline_resources() {
    return this.offline?.has_resources ?? false;
  }

  add_resource_urls(urls: ResourceUrls) {
    this.offline?.add_urls(urls);
  }

  /** What the store is to hold after a join: the shared document of this moment, and the edits made offline. */
  merge(): Merge {
    const shared = this.exchange?.latest_document() ?? {};
    try {
      if (this.offline) return this.offline.merge(shared, this.locks);
    } catch (error) {
      console.error('The offline edits do not fit the shared document', error);
    }
    const is_same = shared_ops(changes_between(shared, this.adapter.getDoc())).length === 0;
    const doc = shared as unknown as ProjectDocument;
    return { doc, edits: [], has_conflict: this.has_unsent_edits && !is_same, missed: is_same ? [] : undefined };
  }

  /** Sends the edits of a merge, at once: before a co-editor gets in their way. */
  send({ edits }: Merge) {
    for (const edit of edits) this.exchange?.submit(edit);
  }

  /**
   * Instead of opening the document of a merge, follows what the others have done, step by step: whoever is typing goes
   * on. Tells whether that is possible.
   */
  catch_up({ doc: { extra }, missed, has_conflict }: Merge) {
    const doc = this.adapter.getDoc();
    if (!doc?.extra || !extra || !missed || has_conflict || !this.adapter.can_follow(missed)) return false;
    this.adapter.setDoc({ ...doc, extra: { ...doc.extra, user_state: extra.user_state } });
    this.start(missed);
    return true;
  }

  /** The store holds the document of the merge, but for what it has missed. */
  start(missed: JSONOpList[] = []) {
    this.has_lost_edits = false;
    this.offline = undefined;
    this.guard((exchange) => {
      exchange.start();
      if (missed.length > 0) this.adapter.applyOpFromServer(missed);
    });
    if (!this.exchange) return;
    this.callbacks.onReady();
    this.applyBufferOperation();
  }

  /** The store's document is not the shared one any more, and its edits will not become so by themselves. */
  stop() {
    this.has_lost_edits = this.has_unsent_edits;
    this.is_uploading = false;
    this.exchange = undefined;
    this.offline = undefined;
  }

  close() {
    this.interrupt();
    this.socket.off().io.off('reconnect_attempt');
    this.socket.close();
  }

  /** Local operations that the document holds already. */
  submit(edit: Edit) {
    if (this.exchange?.is_started) return this.exchange.submit(edit);
    if (this.offline) this.offline.add(edit);
    else this.has_lost_edits ||= edit.ops.some((op) => op[0] !== 'extra');
  }

  /** Makes the store's document the shared one. Without `force` only if the server has none. */
  updateServerDoc(force = false, business_type?: number) {
    this.offline = undefined;
    if (business_type === DocBusinessType.RESTORE_HISTORY_VERSION) this.restored_at = undefined;
    const doc = this.adapter.getDoc();
    if (!doc || !this.socket.connected) {
      this.has_lost_edits = true;
      return;
    }
    this.has_lost_edits = false;
    this.is_uploading = true;
    this.exchange = this.new_exchange(0, doc);
    this.exchange.start(true);
    this.socket.emit('set_doc', { doc, force: force ? Force.Yes : Force.No, business_type });
  }

  /** Gives a lock back, unless edits that need it are still under way. */
  release_lock(entity_id: string) {
    if (!this.socket.connected || this.exchange?.needs_lock(entity_id)) return;
    this.socket.emit('unlock', { type: LockType.WorkSpace, id: entity_id });
  }

  /** Applies what was held back while the editor was busy. */
  applyBufferOperation() {
    if (this.enter && !this.callbacks.is_busy()) this.enter();
    this.guard((exchange) => exchange.drain());
  }

  private new_exchange(revision: number, shared: object) {
    const { adapter, callbacks, socket } = this;
    return new Exchange(
      {
        is_busy: () => callbacks.is_busy(),
        apply: (ops, user_id) => adapter.applyOpFromServer(ops, user_id),
        scripts_of: (id) => adapter.getWorkspaceDataJsonById(id) as Doc | undefined,
        send(revision, { ops, lock }) {
          socket.emit('operation', { revision, op: [ops], lock: lock ? [{ type: LockType.WorkSpace, id: lock }] : [] });
        },
        on_too_far_behind: () => {
          this.stop();
          callbacks.onTooFarBehind();
        },
      },
      revision,
      shared as Doc,
    );
  }

  private joined({ code, data, extra }: JoinAck) {
    if (code !== AckCode.Ok && code !== AckCode.NoDocument) return this.callbacks.onJoinError();
    const { doc, restored_at } = data ?? {};
    const was_restored = this.restored_at !== undefined && this.restored_at !== restored_at;
    this.restored_at = restored_at;
    this.exchange = data && doc && this.new_exchange(data.revision, doc);
    this.take_locks(extra?.lock);
    this.enter = () => {
      this.enter = undefined;
      if (was_restored) this.callbacks.onRestoredMeanwhile();
      else this.callbacks.onJoinSuccess(doc !== undefined);
    };
    // A first join has nothing to wait for: what keeps the editor busy is this very load.
    if (!this.has_joined || !this.callbacks.is_busy()) this.enter();
    this.has_joined = true;
  }

  private take_locks(locks: LockEntry[] = []) {
    this.locks = locks;
    this.callbacks.onLocks(locks);
  }

  /** Without a connection, what the server may not have waits for the next one. */
  private interrupt() {
    const { exchange } = this;
    this.enter = undefined;
    if (this.is_uploading) this.stop();
    else if (exchange?.is_started) this.offline = exchange.interrupt();
    else if (exchange?.has_pending_edits) this.offline = this.offline?.as_sent();
    this.exchange = undefined;
  }

  private uploaded(code: number) {
    if (!this.is_uploading) return;
    if (code === AckCode.Ok) {
      this.is_uploading = false;
      this.guard((exchange) => exchange.take_ack({ code, length: 0 }));
      this.callbacks.onReady();
    } else if (code === AckCode.Reload) {
      // What counts as lost is what was edited since: the document itself is the saved one.
      this.is_uploading = false;
      this.stop();
      this.callbacks.onDocReplaced();
    } else {
      this.stop();
      this.callbacks.onUploadError();
    }
  }

  private acknowledged(ack: OperationAck) {
    if (ack.code === AckCode.NotApplied) {
      this.stop();
      this.callbacks.onServerApplyOpError();
      return;
    }
    if (ack.code === AckCode.WorkspaceReplaced) this.callbacks.onScriptsReplaced();
    this.guard((exchange) => exchange.take_ack(ack));
    if (ack.lock && this.exchange) this.take_locks(ack.lock);
  }

  private guard(step: (exchange: Exchange) => void) {
    try {
      if (this.exchange) step(this.exchange);
    } catch (error) {
      this.stop();
      this.callbacks.onClientApplyOpError(error);
    }
  }
}
