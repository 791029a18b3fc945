import type { Doc } from 'ot-json1';
import { io, type ManagerOptions, type Socket } from 'socket.io-client';
import {
  AckCode,
  type ClientEvents,
  Force,
  type LockEntry,
  LockType,
  type OperationAck,
  type ServerEvents,
  SOCKET_PATH,
} from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import type { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import { Exchange } from './exchange.ts';
import { OfflineEdits } from './offline_edits.ts';
import type { Edit } from './ot_client.ts';

/** What the editor does when something happens on the socket. */
export type CollCallbacks = {
  is_busy(): boolean;
  /** With a document: put it in place and call `start`. Without: `updateServerDoc`. */
  onJoinSuccess(doc?: ProjectDocument): void;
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
  /** Since the connection was lost, as long as it is known what the others have. */
  private offline: OfflineEdits | undefined;
  /** The document has changes that will not reach the server by themselves. */
  has_lost_edits = false;

  constructor({ url, work_id, socket_options }: Target, adapter: ProjectDocAdapter, callbacks: CollCallbacks) {
    this.adapter = adapter;
    this.callbacks = callbacks;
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
      this.keep_offline_edits();
      this.stop();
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
      callbacks.onDocReplaced(business_type);
    });
    socket.on('operation_ack', (ack) => this.is_uploading || this.acknowledged(ack));
    socket.on('operation_relay', (relay) => {
      if (this.is_uploading) return;
      callbacks.onLocks(relay.lock ?? []);
      this.guard((exchange) => exchange.take_relay(relay));
    });
    socket.on('svr_unlock', ({ lock = [] }) => callbacks.onLocks(lock));
    socket.on('unlock_ack', ({ code, lock = [] }) => code === AckCode.Ok && callbacks.onLocks(lock));
  }

  /** The document has changes that the server may never get, or has not acknowledged yet. */
  get has_unsent_edits() {
    return this.has_lost_edits || this.is_uploading || (this.exchange?.has_pending_edits ?? false);
  }

  get is_started() {
    return this.exchange?.is_started ?? false;
  }

  /** The store holds the document of the join. */
  start() {
    if (!this.exchange) return;
    this.has_lost_edits = false;
    this.offline = undefined;
    this.exchange.start();
    this.callbacks.onReady();
    this.applyBufferOperation();
  }

  /** The store's document is not the shared one any more. */
  stop() {
    this.has_lost_edits = this.has_unsent_edits;
    this.is_uploading = false;
    this.exchange = undefined;
  }

  close() {
    this.stop();
    this.socket.off().io.off('reconnect_attempt');
    this.socket.close();
  }

  /** Local operations that the document holds already. */
  submit(edit: Edit) {
    if (this.exchange?.is_started) return this.exchange.submit(edit);
    this.offline?.add(edit);
    this.has_lost_edits ||= edit.ops.some((op) => op[0] !== 'extra');
  }

  /** Makes the store's document the shared one. Without `force` only if the server has none. */
  updateServerDoc(force = false, business_type?: number) {
    this.offline = undefined;
    const doc = this.adapter.getDoc();
    if (!doc || !this.socket.connected) {
      this.has_lost_edits = true;
      return;
    }
    this.has_lost_edits = false;
    this.is_uploading = true;
    this.exchange = this.new_exchange(0);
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
    this.guard((exchange) => exchange.drain());
  }

  private new_exchange(revision: number) {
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
    );
  }

  private joined({ code, data, extra }: Parameters<ServerEvents['join_ack']>[0]) {
    if (code !== AckCode.Ok && code !== AckCode.NoDocument) return this.callbacks.onJoinError();
    this.has_joined = true;
    const locks = extra?.lock ?? [];
    let doc = data?.doc as Doc | undefined;
    if (data && doc) {
      this.exchange = this.new_exchange(data.revision);
      doc = this.send_offline_edits(doc, locks) ?? doc;
    }
    this.callbacks.onLocks(locks);
    this.callbacks.onJoinSuccess(doc as ProjectDocument | undefined);
  }

  /** Of edits that were under way nobody knows whether they have arrived. */
  private keep_offline_edits() {
    const doc = this.adapter.getDoc();
    if (this.has_unsent_edits && this.exchange) this.offline = undefined;
    else if (doc && this.is_started) this.offline = new OfflineEdits(doc);
  }

  /** At once, before a co-editor gets in their way. Gives the document that has them. */
  private send_offline_edits(doc: Doc, locks: LockEntry[]) {
    const merged = this.offline?.on_top_of(doc, locks);
    if (!merged) return undefined;
    for (const edit of this.offline?.edits ?? []) this.exchange?.submit(edit);
    this.offline = undefined;
    this.has_lost_edits = false;
    return merged;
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
    if (ack.lock && this.exchange) this.callbacks.onLocks(ack.lock);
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
