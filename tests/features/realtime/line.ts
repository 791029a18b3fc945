import { EventEmitter } from 'node:events';

/** As it arrives. */
export const sent = <T>(payload: T): T => (payload === undefined ? payload : JSON.parse(JSON.stringify(payload)));

/** What is to happen. What is on its way in a connection is lost with it. */
export type Event = { lane: string; name: string; run(): void; connection?: Connection };

type LineOptions = {
  /** Of whoever has this line. */
  name: string;
  events: Event[];
  enter(connection: Connection): void;
};

/** The server's end of one connection, in the place of its socket. */
export class Connection {
  private readonly line: Line;
  private readonly listeners = new EventEmitter();
  readonly on = this.listeners.on.bind(this.listeners);
  private is_closed = false;

  constructor(line: Line) {
    this.line = line;
  }

  emit(event: string, payload?: unknown) {
    const message = sent(payload);
    if (this.line.connection === this) this.line.later('hears', event, () => this.line.hear(event, message), this);
  }

  hear(event: string, payload?: unknown) {
    if (!this.is_closed) this.listeners.emit(event, payload);
  }

  /** The editor hears first what was sent before. */
  disconnect() {
    if (this.line.connection === this) this.line.later('hears', 'disconnect', () => this.line.lose(), this);
    this.hear('disconnect');
    this.is_closed = true;
  }
}

/** An editor's socket, which connects again by itself, without a network. */
export class Line {
  connection: Connection | undefined;
  /** Until it is closed. */
  active = true;
  is_out_of_reach = false;
  readonly io = Object.assign(new EventEmitter(), { opts: { query: {} as { since?: number } } });
  private readonly options: LineOptions;
  private readonly listeners = new EventEmitter();
  readonly on = this.listeners.on.bind(this.listeners);

  constructor(options: LineOptions) {
    this.options = options;
    this.connect();
  }

  get connected() {
    return this.connection !== undefined;
  }

  later(lane: string, name: string, run: () => void, connection?: Connection) {
    this.options.events.push({ lane: `${this.options.name} ${lane}`, name, run, connection });
  }

  connect() {
    this.later('page', 'connects', () => {
      if (!this.active || this.connected) return;
      if (this.is_out_of_reach) return this.hear('connect_error');
      this.connection = new Connection(this);
      this.hear('connect');
    });
  }

  off() {
    this.listeners.removeAllListeners();
    return { io: { off() {} } };
  }

  hear(event: string, payload?: unknown) {
    this.listeners.emit(event, payload);
  }

  emit(event: string, payload: unknown) {
    const { connection, options } = this;
    if (!connection) return;
    const message = sent(payload);
    const run = () => (event === 'join' ? options.enter(connection) : connection.hear(event, message));
    this.later('sends', event, run, connection);
  }

  disconnect() {
    this.lose(true, 'io client disconnect');
    return this;
  }

  close() {
    this.active = false;
    this.lose(true);
  }

  /** The server notices now, or as late as with the next join. */
  lose(is_noticed = false, reason = 'transport close') {
    const { connection } = this;
    const { events } = this.options;
    if (!connection) return;
    this.connection = undefined;
    events.splice(0, events.length, ...events.filter((event) => event.connection !== connection));
    if (is_noticed) connection.hear('disconnect');
    this.hear('disconnect', reason);
    if (this.active) this.connect();
  }
}
