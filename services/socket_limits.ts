import type { IncomingMessage } from 'node:http';
import type { Socket } from 'socket.io';
import { WebSocketServer } from 'ws';
import { is_from_here } from './port.ts';

/** Middleware for what is plugged into this computer or paired with it: nobody else in the network gets in. */
export const only_from_here = ({ request }: Socket, next: (error?: Error) => void) =>
  next(is_from_here(request.socket) ? undefined : new Error('Only the computer that runs the services may connect.'));

/** A WebSocket server that tells by each connection's request how large its messages may be, in bytes. */
export const limited_by = (limit_of: (request: IncomingMessage) => number) =>
  class extends WebSocketServer {
    override handleUpgrade(...[request, connection, ...rest]: Parameters<WebSocketServer['handleUpgrade']>) {
      try {
        // Read while the connection is made, and kept by it.
        this.options.maxPayload = limit_of(request);
      } catch (error) {
        console.error('A client could not connect:', error);
        return void connection.destroy();
      }
      super.handleUpgrade(request, connection, ...rest);
    }
  };
