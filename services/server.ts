import { readFile } from 'node:fs/promises';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { extname, join, normalize } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { MEDIA_TYPES } from '../main/media_types.ts';
import { featured_events } from './featured_events.ts';
import { local_config } from './local_config.ts';
import { online_check } from './online_check.ts';
import { reports } from './reports.ts';
import { updates } from './updates.ts';
import { works } from './works.ts';

export type ServiceRequest = {
  /** This server's own address. */
  url: string;
  params: Record<string, string>;
  query: URLSearchParams;
  text: string;
};
export type Reply = { status?: number; headers?: Record<string, string>; body?: unknown };
/** A path holds names for its changing parts: `/tavlon/sample/:id`. */
export type Route = {
  method: string;
  path: string;
  answer: (request: ServiceRequest) => Reply | Promise<Reply>;
};

/** What a test makes happen to all requests of one path: wait (ms), answer with a failure, or end without an answer. */
export type Fault = { delay?: number; status?: number; drop?: boolean };

/** Each service keeps its data as long as its server lives. */
const services: (() => Route[])[] = [featured_events, online_check, reports, updates, works];

/** The pages that may read answers: those of this machine and the desktop window. */
const is_own_page = (origin = '') =>
  /^(https?:\/\/(127\.0\.0\.1|localhost|[\w-]+\.app\.scheme\.localhost)(:\d+)?|app:\/\/editor)$/.test(origin);

function find_route(routes: Route[], method: string, path: string) {
  const parts = path.split('/');
  for (const route of routes) {
    const names = route.path.split('/');
    if (route.method !== method || names.length !== parts.length) continue;
    if (!names.every((name, i) => name === parts[i] || (name.startsWith(':') && parts[i]))) continue;
    const params = names.flatMap((name, i) => (name.startsWith(':') ? [[name.slice(1), parts[i] ?? '']] : []));
    return { route, params: Object.fromEntries(params) as Record<string, string> };
  }
}

async function read_text(request: IncomingMessage) {
  const parts: Buffer[] = [];
  for await (const part of request) parts.push(part);
  return Buffer.concat(parts).toString();
}

/**
 * Stands in for the maker's servers on this machine, and serves the editor's page beside them.
 * Listens on the loopback address only, on a free port.
 */
export async function start_services(folders = ['build/page', 'build/dev']) {
  const routes = services.flatMap((service) => service());
  const faults = new Map<string, Fault>();
  const received: { method: string; path: string; text: string }[] = [];

  async function find_file(path: string): Promise<Reply> {
    const name = normalize(path.endsWith('/') ? `${path}index.html` : path);
    for (const folder of folders) {
      const body = await readFile(join(folder, name)).catch(() => undefined);
      if (!body) continue;
      const type = MEDIA_TYPES[extname(name)] ?? 'application/octet-stream';
      if (name === normalize('/client_config.json')) return { body: local_config(body.toString(), url) };
      return { headers: { 'content-type': type }, body };
    }
    return { status: 404 };
  }

  async function respond(request: IncomingMessage, response: ServerResponse) {
    const { pathname, searchParams: query } = new URL(request.url ?? '/', url);
    const path = decodeURIComponent(pathname);
    const { method = 'GET' } = request;
    const { origin } = request.headers;
    if (is_own_page(origin)) {
      response.setHeader('access-control-allow-origin', origin ?? '');
      response.setHeader('access-control-allow-credentials', 'true');
      response.setHeader('access-control-allow-headers', request.headers['access-control-request-headers'] ?? '');
      response.setHeader('access-control-allow-methods', 'GET, HEAD, POST, PUT, PATCH, DELETE');
    }
    if (method === 'OPTIONS') return response.writeHead(204).end();
    const text = await read_text(request);
    received.push({ method, path, text });
    const fault = faults.get(path);
    if (fault?.delay) await wait(fault.delay);
    if (fault?.drop) return response.destroy();
    if (fault?.status) return response.writeHead(fault.status).end();
    const found = find_route(routes, method, path);
    const reply = found ? await found.route.answer({ url, params: found.params, query, text }) : await find_file(path);
    const is_data = reply.body !== undefined && !Buffer.isBuffer(reply.body);
    response.writeHead(reply.status ?? 200, {
      ...(is_data && { 'content-type': 'application/json' }),
      ...reply.headers,
    });
    response.end(is_data ? JSON.stringify(reply.body) : reply.body);
  }

  const server = createServer((request, response) => {
    respond(request, response).catch((error) => {
      console.error(request.url, error);
      response.writeHead(500).end();
    });
  }).listen(0, '127.0.0.1');
  await new Promise((done) => server.once('listening', done));
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  return {
    url,
    /** Every request so far, oldest first. */
    received,
    set_fault: (path: string, fault: Fault | undefined) => void (fault ? faults.set(path, fault) : faults.delete(path)),
    async [Symbol.asyncDispose]() {
      server.closeAllConnections();
      await new Promise((done) => server.close(done));
    },
  };
}
