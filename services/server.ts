import { constants } from 'node:buffer';
import { once } from 'node:events';
import type { IncomingMessage, Server } from 'node:http';
import { getRequestListener } from '@hono/node-server';
import { Hono } from 'hono';
import { compress } from 'hono/compress';
import { cors } from 'hono/cors';
import { Server as SocketServer } from 'socket.io';
import { LINK_PORT } from '#phone_protocol';
import { create_account_tables, find_user_id, require_user } from './accounts/sessions.ts';
import { type DeliverCode, print_code } from './accounts/verification_codes.ts';
import { contain_faults } from './contain_faults.ts';
import { follow_port } from './follow_port.ts';
import { raise_counters } from './id_counters.ts';
import { open_database } from './open_database.ts';
import { serve_pages } from './pages.ts';
import { close_server, is_from_here, server_name, url_of } from './port.ts';
import { keep_schema } from './schema_copy.ts';
import type { App, Service, ServiceContext } from './service.ts';
import { service_list } from './service_list.ts';
import { limited_by, wait_for_readers } from './socket_limits.ts';
import { mirror_tables } from './table_mirrors.ts';
import { UPLOAD_PATH } from './uploads/uploads.ts';

type ServicesOptions = {
  /** The data folder. */
  folder: string;
  /** Folders whose files are served beside the routes; the first that has a file wins. */
  pages: string[];
  /** Origins of the editor's page, other than this server and the desktop window. */
  origins?: string[];
  /** Without it, codes are printed in the terminal. */
  deliver_code?: DeliverCode;
  /** The port that phones connect to, where it is not the link service's own. */
  controller_port?: number;
  /** Installed ahead of everything else, so that its middleware sees refused requests too. */
  first?: Service;
};

/** The second is the desktop window's origin where Chromium stands in for Electron. */
export const DESKTOP_ORIGINS = ['app://editor', 'https://editor.app.scheme.localhost'];

/** Read in no time. */
const MAX_MESSAGE_BYTES = 4_000_000;
/** A project, or a spreadsheet in it, travels in one message: an editor whose edit were refused would send it forever. */
const MAX_PROJECT_BYTES = constants.MAX_STRING_LENGTH;
/** From whoever in the network is not signed in: names, codes and reports. */
const MAX_STRANGER_BYTES = 100_000;

/** Stands in for the maker's servers on this machine, on a server from `claim_folder` or `listen`. */
export function start_services(server: Server, options: ServicesOptions) {
  const opened = open_database(options.folder);
  try {
    return serve(server, opened, options);
  } catch (error) {
    opened.db.close();
    throw error;
  }
}

function serve(server: Server, { db, damaged_file }: ReturnType<typeof open_database>, options: ServicesOptions) {
  const { folder, pages, origins = [], deliver_code = print_code, controller_port = LINK_PORT, first } = options;
  const [url, name] = [url_of(server), server_name(folder)];
  create_account_tables(db);

  const own_origins = [url, ...DESKTOP_ORIGINS, ...origins];
  /** CORS only hides answers, and sockets have none: a foreign page, or a foreign name for this host, gets nothing. */
  const is_welcome = ({ headers }: IncomingMessage) =>
    `http://${headers.host}` === url && own_origins.includes(headers.origin ?? url);

  function max_bytes(request: IncomingMessage, takes_projects: boolean) {
    if (!is_from_here(request.socket) && !find_user_id(db, request.headers.cookie)) return MAX_STRANGER_BYTES;
    return takes_projects ? MAX_PROJECT_BYTES : MAX_MESSAGE_BYTES;
  }

  const socket_servers: SocketServer[] = [];
  function open_socket(path: string, takes_projects = (_request: IncomingMessage) => false) {
    const io = new SocketServer(server, {
      path,
      serveClient: false,
      transports: ['websocket'],
      wsEngine: limited_by((request) => max_bytes(request, takes_projects(request))),
      // On a full Wi-Fi a large project would take longer than a connection may be silent.
      perMessageDeflate: { serverNoContextTakeover: true },
      allowRequest: (request, answer) => answer(null, is_welcome(request)),
    });
    socket_servers.push(io);
    wait_for_readers(io);
    // Ahead of all other listeners. Unlike middleware, it may fail.
    contain_faults(io).on('connection', (socket) => {
      socket.data.user_id = find_user_id(db, socket.request.headers.cookie);
    });
    return io;
  }

  /** For a user whose sessions have ended. Whoever comes back is asked again who they are. */
  function end_connections(user_id: number) {
    for (const io of socket_servers)
      for (const { data, conn } of io.sockets.sockets.values()) if (data.user_id === user_id) conn.close();
  }

  const app: App = new Hono();
  // Before any socket server, which takes over the listeners that it finds.
  server.removeAllListeners('request');
  server.on('request', getRequestListener(app.fetch, { overrideGlobalObjects: false }));

  const closers: (() => Promise<void>)[] = [];
  const context: ServiceContext = {
    app,
    db,
    url,
    folder,
    deliver_code,
    signed_in: require_user(db),
    open_socket,
    end_connections,
    controller: { port: controller_port, pages, editor_origins: own_origins },
    on_close: (close) => void closers.push(close),
  };
  app.use(cors({ origin: own_origins, credentials: true }));
  first?.(context);
  app.use(async (c, next) => {
    // One answer at a time on each connection: whoever asks for thousands and reads none would fill the memory.
    if (!c.env.outgoing.socket) await once(c.env.outgoing, 'socket');
    c.env.outgoing.setHeader('server', name);
    if (is_welcome(c.env.incoming)) return next();
    // Typed by hand. The page must not run there: it would not find what the browser keeps for this one.
    if (c.req.header('host') === `localhost:${new URL(url).port}`) return c.redirect(url);
    return c.text(`Tavlon is at ${url}`, 403);
  });
  // A whole class opens the page at once, over one Wi-Fi. On this computer it would only take time.
  const compressed = compress();
  app.use((c, next) => (is_from_here(c.env.incoming.socket) ? next() : compressed(c, next)));
  // A body is read whole, and what it holds takes many times its size. Pages always tell how long it is.
  app.use(async (c, next) => {
    const { 'content-length': length, 'transfer-encoding': is_in_pieces } = c.env.incoming.headers;
    if (is_in_pieces) return c.body(null, 411);
    if (length && Number(length) > max_bytes(c.env.incoming, c.req.path.startsWith(UPLOAD_PATH)))
      return c.body(null, 413);
    await next();
  });
  for (const service of service_list) service(context);
  raise_counters(db);
  serve_pages(app, pages, url, damaged_file);
  follow_port(db, url);
  mirror_tables(db);
  keep_schema(db, folder);

  return {
    url,
    db,
    /** Was found in the database's place. */
    damaged_file,
    async close() {
      await Promise.all(closers.map((close) => close()));
      for (const io of socket_servers) io.engine.close();
      await close_server(server);
      db.close();
    },
  };
}
