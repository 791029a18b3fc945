import type { IncomingMessage } from 'node:http';
import { WebSocketServer } from 'ws';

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
