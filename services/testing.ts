import { mkdtempSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { RESPONSE_ALREADY_SENT } from '@hono/node-server/utils/response';
import type { StatusCode } from 'hono/utils/http-status';
import { create_session, SESSION_COOKIE } from './accounts/sessions.ts';
import { listen, listen_from } from './port.ts';
import { remove_folder } from './remove_folder.ts';
import { start_services } from './server.ts';
import type { Service } from './service.ts';
import { test_user } from './test_user.ts';

/** What happens to all requests of one path: wait (ms, or until a promise settles), fail, or end without an answer. */
type Fault = { delay?: number; until?: Promise<unknown>; status?: StatusCode; drop?: boolean };

/** Below the range from which systems give ports to connections: one of those could take it during a restart. */
export const any_port = () => 12_000 + Math.floor(Math.random() * 10_000);

export type TestServices = Awaited<ReturnType<typeof start_test_services>>;

const is_upload = (content_type = '') => /^(multipart\/|application\/octet-stream)/.test(content_type);

/** The local services on a free port and a temporary folder, for tests and benchmarks. */
export async function start_test_services(pages = ['build/page', 'build/dev'], extra?: Service, port = any_port()) {
  const faults = new Map<string, Fault>();
  const received: { method: string; path: string; text: string }[] = [];
  let is_first_visit_allowed = false;
  const first: Service = (context) => {
    context.app.use(async (c, next) => {
      const { method, path } = c.req;
      received.push({
        method,
        path,
        text: is_upload(c.req.header('content-type')) ? '' : await c.req.text(),
      });
      const fault = faults.get(path);
      if (fault?.delay) await wait(fault.delay);
      await fault?.until;
      if (fault?.status) return c.body(null, fault.status);
      if (!fault?.drop) return next();
      c.env.outgoing.destroy();
      return RESPONSE_ALREADY_SENT;
    });
    // Every clean profile would be greeted by the tutorial.
    context.app.get('/boot.js', async (c, next) => {
      await next();
      if (is_first_visit_allowed || !c.res.ok) return;
      const script = `try { localStorage.had_visited = 'true'; } catch {}\n${await c.res.text()}`;
      c.res.headers.delete('content-length');
      c.res = new Response(script, c.res);
    });
    extra?.(context);
  };
  const codes = new Map<string, string>();
  const folder = mkdtempSync(join(tmpdir(), 'services-'));
  const start = async (own_port: number) =>
    start_services(await listen(own_port, folder), {
      folder,
      pages,
      first,
      controller_port: 0,
      deliver_code: (phone, code) => void codes.set(phone, code),
    });
  let { url, db, close } = await listen_from(port, start);
  let users = 0;

  /** A new user who is signed in. For a browser: `await context.addCookies([user.cookie])`. */
  function add_user() {
    users += 1;
    const phone_number = String(13_900_000_000 + users);
    const added = db.run('insert into users(phone_number, nickname) values(?, ?)', [phone_number, `Child ${users}`]);
    const id = Number(added.lastInsertRowid);
    const cookie = { name: SESSION_COOKIE, value: create_session(db, id), url, httpOnly: true };
    return { id, phone_number, cookie, ...test_user(url, `${cookie.name}=${cookie.value}`) };
  }

  return {
    url,
    /** Every request so far, oldest first. */
    received,
    /** The latest verification code of each phone number. */
    codes,
    add_user,
    /** From now on a clean profile counts as a first visit, as it does for users. */
    allow_first_visit() {
      is_first_visit_allowed = true;
    },
    set_fault: (path: string, fault: Fault | undefined) => void (fault ? faults.set(path, fault) : faults.delete(path)),
    /** Stops the services and starts them again with their data, on their port; `meanwhile` runs in between. */
    async restart(meanwhile?: () => Promise<unknown>) {
      await close();
      await meanwhile?.();
      ({ db, close } = await start(Number(new URL(url).port)));
    },
    async [Symbol.asyncDispose]() {
      await close();
      remove_folder(folder);
    },
  };
}
