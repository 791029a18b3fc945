import type { IncomingMessage } from 'node:http';
import type { HttpBindings } from '@hono/node-server';
import type { Hono, MiddlewareHandler } from 'hono';
import type { Server } from 'socket.io';
import type { DeliverCode } from './accounts/verification_codes.ts';
import type { Database } from './database.ts';
import type { ControllerOptions } from './phone_controller/controller_server.ts';

export type App = Hono<{ Bindings: HttpBindings }>;

export type ServiceContext = {
  app: App;
  db: Database;
  /** The server's own origin: `http://127.0.0.1:port`, or with this computer's address in the network. */
  url: string;
  /** The data folder, for what is too large for the database. */
  folder: string;
  deliver_code: DeliverCode;
  /** Middleware that answers 401 unless someone is signed in, and sets `c.var.user_id`. */
  signed_in: MiddlewareHandler<{ Variables: { user_id: number } }>;
  /**
   * A socket.io server at this path, for the editor's pages only. `socket.data.user_id` is unset while signed out. Only
   * whoever `takes_projects` admits may send messages as large as those are.
   */
  open_socket: (path: string, takes_projects?: (request: IncomingMessage) => boolean) => Server;
  /** Closes a user's sockets. */
  end_connections: (user_id: number) => void;
  /** For the server that phones connect to. */
  controller: ControllerOptions;
  /** For what a service has opened beside the server. */
  on_close(close: () => Promise<void>): void;
};

/** Adds its tables, routes and sockets to the server, once at every start. */
export type Service = (context: ServiceContext) => void;
