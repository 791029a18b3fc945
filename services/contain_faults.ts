import type { Namespace, Server, Socket } from 'socket.io';

type Listener = (...args: unknown[]) => unknown;
type Listening = { on(event: string, listener: Listener): unknown };

/** Whoever is honest comes back by themselves. */
function cut_off(client: Socket, error: unknown) {
  console.error('A client was cut off:', error);
  client.conn.close();
}

/** Whatever a listener throws from now on, or rejects with, costs the client that it serves the connection. */
function contain(emitter: Listening, client_of: (args: unknown[]) => Socket) {
  const on = emitter.on.bind(emitter);
  emitter.on = (event, listener) =>
    on(event, async (...args) => {
      try {
        await listener(...args);
      } catch (error) {
        cut_off(client_of(args), error);
      }
    });
}

/** No message of one client, nor its coming or going, may end the program. Call this before anybody listens. */
export function contain_faults(io: Server) {
  const contain_namespace = (namespace: Namespace) => {
    namespace.use((socket, next) => {
      contain(socket as Listening, () => socket);
      next();
    });
    contain(namespace as Listening, ([socket]) => socket as Socket);
  };
  io.on('new_namespace', contain_namespace);
  contain_namespace(io.sockets);
  return io;
}
