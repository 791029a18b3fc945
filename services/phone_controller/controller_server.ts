import { once } from 'node:events';
import { existsSync } from 'node:fs';
import { createServer, type IncomingMessage } from 'node:http';
import { type AddressInfo, isIP } from 'node:net';
import { join } from 'node:path';
import { getRequestListener } from '@hono/node-server';
import { serveStatic } from '@hono/node-server/serve-static';
import { Hono } from 'hono';
import { Server, type Socket } from 'socket.io';
import { EClientType, PAGE_PATH } from '#phone_protocol';
import { contain_faults } from '../contain_faults.ts';
import { limit_guests } from '../limit_guests.ts';
import { is_from_here, listen_from } from '../port.ts';
import { TakingTurns, wait_for_readers } from '../socket_limits.ts';
import { ask_together } from './ask_together.ts';
import { find_local_ip, find_wifi_name } from './host_data.ts';
import { relay_controllers } from './relay.ts';

export type ControllerOptions = {
  port: number;
  /** The folders of the editor's page; the phones' page is built into one of them. */
  pages: string[];
  editor_origins: string[];
};

const MAX_MESSAGE_BYTES = 16_000;
/** Thirty phones that load the page at once take two hundred. */
const MAX_GUESTS = 500;
/** In ms. */
const WIFI_LIFETIME = 2000;

const is_loopback_host = (host = '') => /^(127\.0\.0\.1|localhost|\[::1\])(:\d+)?$/.test(host);
/** Any name can be made to point here, but no address. */
const is_address = (host = '') => is_loopback_host(host) || isIP(host.replace(/:\d+$/, '').replace(/^\[|\]$/g, '')) > 0;

function serve_phone_page(pages: string[]) {
  const app = new Hono();
  const root = pages.map((folder) => join(folder, 'phone')).find((folder) => existsSync(folder));
  const rewriteRequestPath = (path: string) => path.slice(PAGE_PATH.length - 1);
  if (root) app.get(`${PAGE_PATH}*`, serveStatic({ root, rewriteRequestPath }));
  return getRequestListener(app.fetch, { overrideGlobalObjects: false });
}

async function start({ port, pages, editor_origins }: ControllerOptions) {
  const server = createServer(serve_phone_page(pages));
  // The page takes five. Answers that a phone asks for and doesn't read would fill the memory.
  server.maxRequestsPerSocket = 20;
  /** Any web page can open a socket to this machine: only the phones' own page and the editor's may. */
  function is_own_page({ headers: { host, origin }, url = '' }: IncomingMessage) {
    // Loaded as a script, an answer reaches a page that names no origin.
    if (!is_address(host) || new URL(url, 'http://server').searchParams.has('j')) return false;
    return origin === undefined || origin === `http://${host}` || editor_origins.includes(origin);
  }
  const io = new Server(server, {
    serveClient: false,
    allowRequest: (request, answer) => answer(null, is_own_page(request)),
    // A page of any origin can poll without naming itself; a WebSocket always names it.
    transports: ['websocket'],
    allowEIO3: true,
    pingInterval: 10_000,
    pingTimeout: 5000,
    maxHttpBufferSize: MAX_MESSAGE_BYTES,
    wsEngine: TakingTurns,
  });
  contain_faults(io);
  wait_for_readers(io);

  const is_own_editor = ({ handshake: { headers }, request }: Socket) =>
    is_from_here(request.socket) && (headers.origin === undefined || editor_origins.includes(headers.origin));

  // Opening a project starts the server; other machines get in only once the editor has asked for a QR code.
  let is_pairing = false;
  const take_guest = limit_guests(MAX_GUESTS, (guest) => is_playing(guest));
  server.on('connection', (socket) => {
    if (is_from_here(socket)) return;
    if (is_pairing) take_guest(socket);
    else socket.destroy();
  });

  io.use((socket, next) => {
    if (socket.handshake.query.type !== EClientType.TAVLON) return next();
    if (!is_own_editor(socket)) return next(new Error('Only the editor on this machine may connect as the editor.'));
    socket.once('get_host', () => (is_pairing = true));
    next();
  });

  // Somebody else on this computer may have one of their own. The QR code names the port.
  await listen_from(port, (free) => once(server.listen(free), 'listening'));
  const open_port = String((server.address() as AddressInfo).port);
  // A program of the system tells it.
  const get_wifi = ask_together(find_wifi_name, WIFI_LIFETIME);
  const get_ip = ask_together(find_local_ip);
  const is_playing = relay_controllers(io, async () => {
    const wifi = await get_wifi();
    // Afterwards, and never an old one: whoever has just joined a network waits for it.
    return { ip: await get_ip(), port: open_port, wifi };
  });

  async function close() {
    const closed = io.close();
    server.closeAllConnections();
    await closed;
  }
  return { port: open_port, close };
}

/** The server that phones connect to. It always listens beyond this machine. */
export function create_controller_server(options: ControllerOptions) {
  let running: ReturnType<typeof start> | undefined;
  return {
    /** Starts it, unless it runs. After a failure the next call tries again. */
    async init_mobile_server_socket(): Promise<{ is_success: boolean; port?: string }> {
      running ??= start(options);
      try {
        return { is_success: true, port: (await running).port };
      } catch (error) {
        running = undefined;
        console.warn(`The server for phones could not start: ${(error as Error).message}`);
        return { is_success: false };
      }
    },
    close: async () => void (await (await running?.catch(() => undefined))?.close()),
  };
}
