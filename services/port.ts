import { once } from 'node:events';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { createServer, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import env_paths from 'env-paths';

/** Below the range from which systems give ports to other programs. */
const DEFAULT_PORT = 24_715;
/** The Server header, by which a second start knows the first. */
export const SERVER_NAME = 'tavlon';

/** Where the services keep what they are given. */
export const data_folder = () => process.env.TAVLON_DATA || env_paths('tavlon', { suffix: '' }).data;

export const url_of = (server: Server) => `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

/** A server on the loopback interface. Until `start_services` takes it over, it answers that it is starting. */
export async function listen(port: number) {
  const server = createServer((_request, response) =>
    response.writeHead(503, { server: SERVER_NAME, refresh: '1' }).end(),
  );
  await once(server.listen(port, '127.0.0.1'), 'listening');
  return server;
}

export async function close_server(server: Server) {
  const closed = new Promise((done) => server.close(done));
  server.closeAllConnections();
  await closed;
}

function read_port(file: string, default_port: number) {
  if (!existsSync(file)) writeFileSync(file, `${default_port}\n`);
  const port = Number(readFileSync(file, 'utf8'));
  if (!Number.isInteger(port) || port < 1 || port > 65_535) throw new Error(`${file} must hold a port number.`);
  return port;
}

/**
 * Takes the port that belongs to a data folder. Gives no server when the services run there already.
 * No other port is tried: the browser's storage and the URLs inside saved works depend on this one.
 */
export async function claim_port(
  folder: string,
  default_port = DEFAULT_PORT,
): Promise<{ url: string; server?: Server }> {
  mkdirSync(folder, { recursive: true, mode: 0o700 });
  const file = join(folder, 'port');
  const port = read_port(file, default_port);
  const url = `http://127.0.0.1:${port}`;
  // A single silence may be another start handing the port to its desktop process.
  for (let silences = 0; silences < 3; await wait(300)) {
    try {
      return { url, server: await listen(port) };
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
    }
    const answer = await fetch(url, { method: 'HEAD', signal: AbortSignal.timeout(10_000) }).catch(() => undefined);
    if (!answer) silences += 1;
    else if (answer.headers.get('server') !== SERVER_NAME) break;
    else if (answer.status !== 503) return { url };
  }
  throw new Error(`Another program uses port ${port}. End that program, or write a free port into ${file}.`);
}
