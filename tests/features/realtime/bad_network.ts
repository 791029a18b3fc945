import type { Socket } from 'socket.io-client';

type Message = [event: string, payload: unknown];

/** What the services send about the document and its locks. */
const HELD = ['join_ack', 'operation_ack', 'operation_relay', 'svr_unlock', 'unlock_ack'];

const next = (socket: Socket, event: string) => new Promise((done) => socket.once(event, done));

/**
 * Holds the messages of real sockets, in order, until the test lets them pass. Each step ends only when all that
 * follows from it has arrived, so no clock decides anything: the same steps give the same run on any machine.
 */
export function bad_network() {
  const joined = new Set<Link>();

  /** The answer comes after all that the services have sent before. */
  function who_is_online({ socket, emit }: Link) {
    emit('get_online_user_list');
    return next(socket, 'get_online_user_list_ack') as Promise<unknown[]>;
  }

  const settle = () => Promise.all([...joined].map(who_is_online));

  class Link {
    readonly socket: Socket;
    readonly emit: Socket['emit'];
    private readonly outgoing: Message[] = [];
    private readonly incoming: (() => void)[] = [];

    /** The socket has its listeners, and neither connects nor reconnects by itself. */
    constructor(socket: Socket) {
      this.socket = socket;
      this.emit = socket.emit.bind(socket);
      socket.emit = (event, ...[payload]) => {
        if (socket.connected) this.outgoing.push([event, structuredClone(payload)]);
        return socket;
      };
      for (const event of HELD) {
        const listeners = [...socket.listeners(event)];
        socket.off(event).on(event, (payload) => {
          for (const listener of listeners) this.incoming.push(() => listener(payload));
        });
      }
      socket.on('disconnect', () => {
        joined.delete(this);
        this.outgoing.length = 0;
        this.incoming.length = 0;
      });
    }

    get is_idle() {
      return this.outgoing.length + this.incoming.length === 0;
    }

    /** Lets the oldest message to the services pass. Without a connection, that is the join of a new one. */
    async send() {
      const { socket } = this;
      if (!socket.connected) await next(socket.connect(), 'connect');
      const message = this.outgoing.shift();
      if (!message) return;
      this.emit(...message);
      if (joined.has(this)) await who_is_online(this);
      else await next(socket, 'join_ack');
      joined.add(this);
      await settle();
    }

    /** Lets the oldest message from the services pass. */
    receive() {
      this.incoming.shift()?.();
    }

    /** What is still under way is lost. */
    async cut() {
      const witness = [...joined].find((other) => other !== this);
      // Nobody could tell when the services have noticed.
      if (!witness || !this.socket.connected) return;
      this.socket.io.engine.close();
      while ((await who_is_online(witness)).length > joined.size || this.socket.connected);
      await settle();
    }
  }

  return {
    link: (socket: Socket) => new Link(socket),
    all_cut_off: () => Promise.all([...joined].map(({ socket }) => next(socket, 'disconnect'))),
  };
}
