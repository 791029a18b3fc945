import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { readFileSync, realpathSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo, Socket } from 'node:net';
import { join } from 'node:path';
import { limit_guests } from './limit_guests.ts';
import { replace_file } from './replace_file.ts';

/** Below the range from which systems give ports to other programs. */
const FIRST_PORT = 24_000;
const PORTS = 1000;

/** A folder is the same by all its paths. */
const digest = (folder: string) => createHash('sha256').update(realpathSync.native(folder)).digest();
/** The Server header, by which a second start knows the first, and nobody takes another person's services for their own. */
export const server_name = (folder: string) => `tavlon/${digest(folder).toString('hex', 0, 8)}`;

/** The status until `start_services` takes the server over. */
export const STARTING = 503;

export function url_of(server: Server) {
  const { address, port } = server.address() as AddressInfo;
  return `http://${address}:${port}`;
}

/** Only this computer reaches it. */
export const LOOPBACK = '127.0.0.1';

/** Whether this computer connects to itself, be it by its address in the network. */
export const is_from_here = ({ remoteAddress, localAddress }: Socket) =>
  remoteAddress !== undefined && remoteAddress === localAddress;

/** Connections from the network. Each pupil has about ten while the editor opens, and then three. */
const MAX_GUESTS = 500;

/** A server for the services of this data folder. */
export async function listen(port: number, folder: string, address = LOOPBACK) {
  const server = createServer((_request, response) =>
    response.writeHead(STARTING, { server: server_name(folder), refresh: '1' }).end(),
  );
  // Those that wait for their turn take memory. After so many a browser opens another connection.
  server.maxRequestsPerSocket = 100;
  const take_guest = limit_guests(MAX_GUESTS, () => false);
  server.on('connection', (socket) => is_from_here(socket) || take_guest(socket));
  await once(server.listen(port, address), 'listening');
  return server;
}

export async function close_server(server: Server) {
  const closed = new Promise((done) => server.close(done));
  server.closeAllConnections();
  await closed;
}

/** Whoever shares this computer has another folder, and so most likely another port. */
function port_for(folder: string) {
  return FIRST_PORT + (digest(folder).readUInt32BE() % PORTS);
}

function read_port(file: string) {
  try {
    const port = Number(readFileSync(file, 'utf8'));
    return port >= 1 && port <= 65_535 ? Math.floor(port) : undefined;
  } catch {
    return undefined;
  }
}

/** Listens on this port, or on the next one that is free. */
export async function listen_from<T>(first: number, listen: (port: number) => Promise<T>): Promise<T> {
  for (let port = first; ; port++) {
    try {
      return await listen(port);
    } catch (error) {
      // Windows keeps some ports back for itself.
      const is_taken = ['EADDRINUSE', 'EACCES'].includes((error as NodeJS.ErrnoException).code ?? '');
      if (!is_taken || port === first + PORTS) throw error;
    }
  }
}

const port_file = (folder: string) => join(folder, 'port');

/** Listens on the port that the folder keeps, or on the next one that is free. */
export const listen_for = (folder: string, address?: string) =>
  listen_from(read_port(port_file(folder)) ?? port_for(folder), (port) => listen(port, folder, address));

/** The folder keeps its port, since the browser's storage depends on it. */
export function keep_port(folder: string, server: Server) {
  const { port } = server.address() as AddressInfo;
  if (read_port(port_file(folder)) !== port) replace_file(port_file(folder), `${port}\n`);
}
