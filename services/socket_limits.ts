import type { IncomingMessage } from 'node:http';
import { WebSocketServer } from 'ws';

/** A WebSocket server that tells by each connection's request how large its messages may be, in bytes. */
export const limited_by = (limit_of: (request: IncomingMessage) => number) =>
  class extends WebSocketServer {
    override handleUpgrade(...[request, ...rest]: Parameters<WebSocketServer['handleUpgrade']>) {
      // Read while the connection is made, and kept by it.
      this.options.maxPayload = limit_of(request);
      super.handleUpgrade(request, ...rest);
    }
  };
