import type { IncomingMessage } from 'node:http';
import type { Server, Socket } from 'socket.io';
import { type ServerOptions, WebSocketServer } from 'ws';
import { is_from_here } from './port.ts';

/** Middleware for what is plugged into this computer or paired with it: nobody else in the network gets in. */
export const only_from_here = ({ request }: Socket, next: (error?: Error) => void) =>
  next(is_from_here(request.socket) ? undefined : new Error('Only the computer that runs the services may connect.'));

/** Reads one message of each client in turn: whoever sends thousands a second keeps nobody else waiting. */
export class TakingTurns extends WebSocketServer {
  constructor(options: ServerOptions) {
    super({ ...options, allowSynchronousEvents: false });
  }
}

/** Reads on from a client only when it has taken what it was sent: unread answers would fill the memory. */
export function wait_for_readers(io: Server) {
  io.engine.on('connection', (client) => {
    const { websocket } = client.request;
    client.on('packetCreate', () => client.transport.writable || websocket.pause());
    // Its goodbye must be read, too: the services wait for it when they end.
    for (const event of ['drain', 'close']) client.on(event, () => websocket.resume());
  });
}

/** A WebSocket server that tells by each connection's request how large its messages may be, in bytes. */
export const limited_by = (limit_of: (request: IncomingMessage) => number) =>
  class extends TakingTurns {
    override handleUpgrade(...[request, connection, ...rest]: Parameters<WebSocketServer['handleUpgrade']>) {
      try {
        // Read while the connection is made, and kept by it.
        this.options.maxPayload = limit_of(request);
        // On this computer, to compress would only take time.
        if (is_from_here(request.socket)) delete request.headers['sec-websocket-extensions'];
      } catch (error) {
        console.error('A client could not connect:', error);
        return void connection.destroy();
      }
      super.handleUpgrade(request, connection, ...rest);
    }
  };
