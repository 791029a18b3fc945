import type { JSONOpList } from 'ot-json1';
import { create_task_queue } from '#app/utils/task_queue.ts';
import { type ConnectionQuery, DocBusinessType, type LockEntry } from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import type { DocOpList } from '#document/store/doc_op.ts';
import type { ProjectDocAdapter } from '#document/store/project_doc_adapter.ts';
import { type CollCallbacks, CollConnection, type CollSocket } from '../connection/coll_connection.ts';
import type { ResourceUrls } from '../connection/resource_urls.ts';

export type Notice = 'joined' | 'offline' | 'reconnecting' | 'too_far_behind' | 'edits_lost';
export type Failure = 'join' | 'upload' | 'refused' | 'out_of_step';

/** The editor around a session, for which a test has another. */
export type EditorPage = {
  readonly store: ProjectDocAdapter;
  connect(query: ConnectionQuery): CollSocket;
  /** Whether the open project is this work, as a co-edited one. */
  is_open(): boolean;
  /** A program runs or a project loads. */
  is_busy(): boolean;
  /** Gives the function that ends it. */
  on_busy_change(listener: () => void): () => void;
  /** Whether a document still has what this user is on. */
  keeps_selection(doc: ProjectDocument): boolean;
  /** Tells what is open now, if anything is: another document of the work is to take the place of the shared one. */
  open_document(doc: ProjectDocument): Promise<'shared' | 'other' | undefined>;
  open_saved_copy(): Promise<boolean>;
  /** Gives every image and sound a URL, and nothing after a failure: co-editors have nothing else. */
  upload_resources(): Promise<ResourceUrls | undefined>;
  set_resource_urls(urls: ResourceUrls): void;
  /** Brings the open document into the form that co-editors get. */
  make_shareable(): void;
  /** Resolves when the user has saved their own changes to a file, or has let them go. */
  offer_local_save(): Promise<void>;
  show_connection(state: 'connected' | 'uploading' | 'lost' | 'closed'): void;
  publish_presence(): void;
  tell(notice: Notice): void;
  /** The user may connect again, or go on without. */
  warn(failure: Failure, error?: unknown): void;
  /** Another document has taken the place of the shared one. Resolves when the user has that, or will not get it. */
  reload(is_older_version: boolean): Promise<unknown>;
  watch_locks(release: (entity_id: string) => void): {
    apply_lock_list(list: LockEntry[]): void;
    is_own(entity_id: string): boolean;
    /** The lock that local operations need. */
    claim(ops: JSONOpList[]): string | undefined;
    stop(): void;
  };
  /** Those of a local list that co-editors get. */
  ops_to_share(ops: DocOpList): JSONOpList[];
};

/**
 * The editor's part in one co-edited work. It outlives its socket, until another project opens: what is edited offline
 * must be known when the work is joined again.
 */
export class CollSession implements CollCallbacks {
  readonly work_id: string;
  readonly connection: CollConnection;
  private readonly page: EditorPage;
  private readonly locks: ReturnType<EditorPage['watch_locks']>;
  private readonly unsubscribe: (() => void)[];
  /** A new one for each join. */
  private join = {};
  private readonly in_turn = create_task_queue();
  private is_loading = false;
  private tell_opened = (_: boolean) => {};
  /** Settles when the work has opened, or will not: each later join concerns only those who are in the work. */
  readonly has_opened = new Promise<boolean>((resolve) => {
    this.tell_opened = resolve;
  });

  /** Takes the place of an earlier one. */
  constructor(work_id: string, page: EditorPage, earlier?: CollSession) {
    this.work_id = work_id;
    this.page = page;
    earlier?.leave();
    const known = earlier?.work_id === work_id && page.is_open() ? earlier.connection : undefined;
    this.connection = new CollConnection(work_id, page.connect, page.store, this, known);
    this.locks = page.watch_locks((id) => this.connection.release_lock(id));
    this.unsubscribe = [
      page.store.observe({ edited: (ops) => this.forward(ops), replaced: (doc) => this.doc_replaced(doc) }),
      page.on_busy_change(() => {
        this.connection.applyBufferOperation();
        void this.settle();
      }),
    ];
  }

  get has_unsent_edits() {
    return this.connection.has_unsent_edits;
  }

  is_open() {
    return this.page.is_open();
  }

  is_busy() {
    return this.page.is_busy();
  }

  private leave() {
    if (this.unsubscribe.length === 0) return;
    for (const stop of this.unsubscribe.splice(0)) stop();
    this.closeSocket();
    this.connection.leave();
    this.locks.stop();
  }

  end() {
    this.leave();
    this.connection.lose_track();
  }

  /** Makes the open project the document of all co-editors. */
  updateServerDoc(force?: boolean, business_type?: number) {
    this.connection.plan_upload(force, business_type);
    return this.settle();
  }

  async onJoinSuccess(is_renewal: boolean) {
    const join = {};
    this.join = join;
    await this.settle();
    if (this.join === join && this.connection.is_started && !is_renewal) this.page.tell('joined');
  }

  /**
   * Brings the open document and the shared one in step. The connection may break, and be there again, during any of the
   * steps: each leaves a state from which the next goes on.
   */
  private settle() {
    return this.in_turn(async () => {
      try {
        while (await this.take_step());
      } catch (error) {
        this.onClientApplyOpError(error);
      }
    });
  }

  /** Tells whether there may be another. */
  private async take_step(): Promise<boolean> {
    const { connection } = this;
    switch (connection.next_step) {
      case 'share':
        return this.share();
      case 'upload_resources':
        return this.upload_offline_resources();
      case 'start':
        connection.start();
        return true;
      case 'open':
      case 'catch_up':
        return this.catch_up();
      default:
        if (connection.is_started) this.tell_opened(true);
        return false;
    }
  }

  private async share() {
    const { connection, page } = this;
    if (!page.is_open() && !(await this.load(() => page.open_saved_copy()))) return this.give_up();
    this.tell_opened(true);
    const { join } = this;
    const urls = await this.upload_resources();
    if (this.join !== join || !connection.is_joined) return true;
    if (!urls) {
      this.onUploadError();
      return false;
    }
    page.make_shareable();
    connection.updateServerDoc();
    return true;
  }

  /** Of the images and sounds that were made without a connection. */
  private async upload_offline_resources() {
    const { connection, page, join } = this;
    const made_for = connection.unsent_resources;
    const urls = await this.upload_resources();
    // What was made since the connection broke again has none.
    if (this.join !== join || !connection.is_joined) return true;
    if (!urls) {
      this.onUploadError();
      return false;
    }
    page.set_resource_urls(connection.add_urls(urls, made_for));
    connection.start();
    return true;
  }

  private upload_resources() {
    // What is added from here on misses this upload, and must bring its own URL.
    this.page.show_connection('uploading');
    return this.page.upload_resources();
  }

  /** Shows what the open document has missed. */
  private async catch_up() {
    const { connection, page } = this;
    if (page.is_open() && page.is_busy()) {
      // Perhaps with the load that has asked for this join: the work is there.
      this.tell_opened(true);
      return false;
    }
    const { lost } = connection;
    if (lost === 'work') await page.offer_local_save();
    if (lost === 'values') page.tell('edits_lost');
    connection.forget_lost();
    const { next_step, document } = connection;
    if (!document || !next_step) {
      // During the question, the user may have deleted what it was about: nothing holds the rest back any more.
      connection.applyBufferOperation();
      return false;
    }
    const can_stay = next_step === 'catch_up' && page.keeps_selection(document);
    return (can_stay && connection.catch_up()) || this.open();
  }

  private async open() {
    const { connection, page } = this;
    const doc = connection.open();
    const opened = doc && (await this.load(() => page.open_document(doc)));
    if (!opened) return this.give_up();
    if (opened === 'other') connection.plan_upload(true);
    else if (connection.is_started) page.publish_presence();
    return true;
  }

  /** From here on, the user waits for the load, and may cancel that. */
  private async load<T>(open: () => Promise<T>) {
    this.is_loading = true;
    try {
      const opened = await open();
      this.tell_opened(Boolean(opened));
      return opened;
    } finally {
      this.is_loading = false;
    }
  }

  /** A load has failed, or the user wants none. */
  private give_up() {
    const { connection } = this;
    // Another session has taken over, or the next join tries again.
    if (!connection.socket.active || (this.is_open() && !connection.is_joined)) return false;
    this.closeSocket();
    if (this.is_open()) this.onDisconnect();
    return false;
  }

  onReady() {
    this.page.show_connection('connected');
    // During a load, it is not known yet what the user will be on.
    if (!this.is_loading) this.page.publish_presence();
  }

  onLocks: CollCallbacks['onLocks'] = (list) => this.locks.apply_lock_list(list);

  holds_lock: CollCallbacks['holds_lock'] = (entity_id) => this.locks.is_own(entity_id);

  async onDocReplaced(business_type?: number) {
    await this.page.reload(business_type === DocBusinessType.RESTORE_HISTORY_VERSION);
    // With the new document comes another session. This one exchanges nothing any more, though the line may be well.
    if (this.unsubscribe.length > 0 && this.is_open() && !this.is_busy()) this.fail('join');
  }

  onRestoredMeanwhile() {
    this.closeSocket();
    void this.onDocReplaced(DocBusinessType.RESTORE_HISTORY_VERSION);
  }

  onTooFarBehind() {
    this.page.tell('too_far_behind');
  }

  onEditsLost() {
    if (this.connection.next_step) return void this.settle();
    this.connection.forget_lost();
    this.page.tell('edits_lost');
  }

  onDisconnect(is_renewal = false) {
    this.go_offline();
    if (!is_renewal) this.page.tell('offline');
  }

  onReconnectAttempt() {
    this.page.tell('reconnecting');
  }

  /** The user waits no longer. Of the open work it must still be known what is edited from here on. */
  cancel_join() {
    if (this.is_loading) return;
    if (!this.is_open()) return this.end();
    this.closeSocket();
    this.onDisconnect();
  }

  onJoinError() {
    this.fail('join');
  }

  onUploadError() {
    this.fail('upload');
  }

  onServerApplyOpError() {
    this.fail('refused');
  }

  onClientApplyOpError(error: unknown) {
    this.fail('out_of_step', error);
  }

  private fail(failure: Failure, error?: unknown) {
    this.closeSocket();
    if (this.is_open()) this.onDisconnect();
    this.page.warn(failure, error);
  }

  closeSocket() {
    this.tell_opened(false);
    this.connection.close();
    this.go_offline();
    this.page.show_connection('closed');
  }

  private go_offline() {
    this.page.show_connection('lost');
    this.locks.apply_lock_list([]);
  }

  private forward(list: DocOpList) {
    const ops = this.page.ops_to_share(list);
    if (ops.length > 0) this.connection.submit({ ops, lock: this.locks.claim(ops) });
  }

  /** In the very moment: no edit of another project may reach the others. */
  private doc_replaced(doc: ProjectDocument | null) {
    if (this.connection.has_opened(doc)) return;
    // An older version of the work, which will be uploaded, or another project.
    this.connection.stop();
    // Without any, the document could not be opened: a saved copy of the work may follow.
    if (doc && !this.is_open()) this.end();
  }
}
