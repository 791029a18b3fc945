import { io, type ManagerOptions, type Socket } from 'socket.io-client';
import { v4 as new_id } from 'uuid';
import { type CloudValue, ConnectState, type ListAction } from '#cloud_data';
import { MAX_NUM_RANKING_ITEMS } from '../ranking/rank_players.ts';
import { WriteQueues } from './write_queues.ts';

const JOIN_TIMEOUT = 10_000;

const LISTS = { event: 'update_lists', interval: 1000, take: 'take_lists' } as const;
/** With the milliseconds between two sends. */
const BATCHES = [
  { event: 'update_vars', interval: 100, take: 'take_public' },
  { event: 'update_private_vars', interval: 1500, take: 'take_private' },
  LISTS,
] as const;

type SocketListeners = {
  /** All values by cvid: after the join, and again after every reconnection. */
  on_join_success(values: Map<string, CloudValue | CloudValue[]>): void;
  /** A join was refused or not answered, also one after a reconnection. The socket is closed. */
  on_join_failed(reason: string): void;
  on_variable(cvid: string, value: CloudValue): void;
  on_list_actions(cvid: string, actions: ListAction[]): void;
  on_ranking(items: unknown[]): void;
  on_status(status: 'disconnect' | 'reconnect'): void;
};

type Join = { host: string; work_id: string; authorization_type: number } & Pick<
  Partial<ManagerOptions>,
  'extraHeaders'
>;
type Update = { event: string; message: unknown };
type PublicBatch = NonNullable<ReturnType<WriteQueues['take_public']>>;
type WireValue = { cvid: string; value: unknown };

/** Payloads come as objects or as JSON texts. */
function parse<T>(payload: unknown): Partial<T> | undefined {
  try {
    return (typeof payload === 'string' ? JSON.parse(payload) : payload) ?? undefined;
  } catch (error) {
    console.error('Socket Error - Invalid payload.', error);
    return undefined;
  }
}

const as_value = (value: unknown) => (typeof value === 'string' || typeof value === 'number' ? value : Number.NaN);
const as_list = <T>(value: unknown): T[] => (Array.isArray(value) ? value.filter(Boolean) : []);

/** One run's connection to the cloud-variable service. It reconnects by itself until it is closed. */
export class CloudVariableSocket {
  readonly queues = new WriteQueues();
  online_users = 1;
  private readonly socket: Socket;
  private readonly listeners: SocketListeners;
  private readonly timers: ReturnType<typeof setInterval>[];
  private join_timer: ReturnType<typeof setTimeout> | undefined;
  private has_joined = false;
  /** False while the connection is interrupted: the service drops what comes before the join, so the batches wait. */
  private can_send = false;
  /** By their number: on a line that has gone dead unnoticed they get lost, and are sent again after the next join. */
  private readonly unconfirmed = new Map<number, Update>();
  private readonly run_id = new_id();
  private sent_updates = 0;
  /** Without it, nothing may be sent twice. */
  private does_service_confirm = false;

  constructor({ host, work_id, authorization_type, ...options }: Join, listeners: SocketListeners) {
    this.listeners = listeners;
    this.socket = io(host, {
      ...options,
      path: '/cloudstorage',
      query: { session_id: work_id, authorization_type, stag: 1 },
      transports: ['websocket'],
      // Else it would share the manager of the collaboration socket, which may have the same host.
      forceNew: true,
    });
    this.timers = BATCHES.map((batch) => setInterval(() => this.send(batch), batch.interval));
    this.await_join();
    this.listen_to_connection(work_id);
    this.listen_to_data();
  }

  private await_join() {
    this.join_timer ??= setTimeout(() => this.fail('No response from server.'), JOIN_TIMEOUT);
  }

  private end_wait() {
    clearTimeout(this.join_timer);
    this.join_timer = undefined;
  }

  private listen_to_connection(work_id: string) {
    const { socket, listeners } = this;
    socket.on('connect', () => {
      this.await_join();
      socket.emit('join', work_id);
    });
    socket.on('connect_done', (payload) => {
      const state = parse<{ connect_state: number }>(payload)?.connect_state;
      if (state !== ConnectState.SUCCESS) return this.fail(`connect state ${state}`);
      this.can_send = true;
      if (this.does_service_confirm) for (const [number, update] of this.unconfirmed) this.transmit(number, update);
      this.flush();
      socket.emit('list_variables', {}, {}, () => {
        this.does_service_confirm = true;
      });
    });
    socket.on('error', (reason) => this.fail(String(reason)));
    socket.on('connect_error', () => {
      if (!this.has_joined) this.fail('Failed initializing cloud variables. Socket will not attempt to reconnect.');
    });
    socket.on('disconnect', () => {
      this.can_send = false;
      if (!this.has_joined) return this.fail('Disconnected.');
      this.end_wait();
      listeners.on_status('disconnect');
    });
  }

  private listen_to_data() {
    const { socket, listeners } = this;
    socket.on('list_variables_done', (payload) => {
      const list = parse(payload);
      if (!Array.isArray(list)) return;
      this.end_wait();
      if (this.has_joined) listeners.on_status('reconnect');
      this.has_joined = true;
      const read = (value: unknown) => (Array.isArray(value) ? value.map(as_value) : as_value(value));
      listeners.on_join_success(
        new Map(as_list<WireValue>(list).map(({ cvid, value }) => [String(cvid), read(value)])),
      );
    });
    socket.on('update_vars_done', (list) => {
      for (const { cvid, value } of as_list<WireValue>(list)) {
        const sent = this.unconfirmed_changes(String(cvid));
        listeners.on_variable(String(cvid), this.queues.with_pending(String(cvid), as_value(value), sent));
      }
    });
    socket.on('update_lists_done', (lists) => {
      for (const [cvid, actions] of Object.entries(lists ?? {})) listeners.on_list_actions(cvid, as_list(actions));
    });
    socket.on('update_private_vars_done', (payload) => {
      const msg = parse<{ msg: string }>(payload)?.msg;
      if (msg !== 'ok')
        console.error(`Socket Error - ${msg === 'fail' ? 'Update variable fail.' : 'No response from server.'}`);
    });
    socket.on('online_users_change', (payload) => {
      const total = parse<{ total: number }>(payload)?.total;
      if (total !== undefined) this.online_users = Math.trunc(total) || 1;
    });
    socket.on('list_ranking_done', (payload) => {
      const items = parse<{ items: unknown }>(payload)?.items;
      if (Array.isArray(items)) listeners.on_ranking(items);
    });
  }

  private send({ event, take }: (typeof BATCHES)[number]) {
    const message = this.can_send && this.queues[take]();
    if (!message) return;
    // A variable often tells the others that a list has changed: whose turn it is, or that there is a message.
    if (event === 'update_vars') this.send(LISTS);
    if (!this.does_service_confirm) this.unconfirmed.clear();
    this.sent_updates += 1;
    this.unconfirmed.set(this.sent_updates, { event, message });
    this.transmit(this.sent_updates, { event, message });
  }

  private transmit(number: number, { event, message }: Update) {
    this.socket.emit(event, message, { run_id: this.run_id, number }, () => this.unconfirmed.delete(number));
  }

  /** Those of a public variable. A service that confirms nothing may have counted them. */
  private unconfirmed_changes(cvid: string) {
    const updates = this.does_service_confirm ? [...this.unconfirmed.values()] : [];
    const batches = updates.filter(({ event }) => event === 'update_vars').map(({ message }) => message as PublicBatch);
    return batches.flat().filter((change) => change.cvid === cvid);
  }

  /** Sends what waits for its turn. */
  flush() {
    for (const batch of BATCHES) this.send(batch);
  }

  private fail(reason: string) {
    console.warn(`Socket Error - ${reason}`);
    this.close_socket();
    this.listeners.on_join_failed(reason);
  }

  emit_ranking(cvid: string) {
    this.socket.emit('list_ranking', { cvid, limit: MAX_NUM_RANKING_ITEMS, order_type: -1 });
  }

  /** Sends what is left first: a game often saves the score with its last block. No listener is called afterwards. */
  close_socket() {
    this.flush();
    this.can_send = false;
    this.end_wait();
    for (const timer of this.timers) clearInterval(timer);
    this.socket.off().disconnect();
  }
}
