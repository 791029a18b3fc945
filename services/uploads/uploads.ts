import { randomBytes } from 'node:crypto';
import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { rm, writeFile } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { serveStatic } from '@hono/node-server/serve-static';
import { type Database, migrate, transaction } from '../database.ts';
import { bad_input, refusal } from '../input.ts';
import type { Service, ServiceContext } from '../service.ts';
import { sniff_media_type } from './media_type.ts';
import { present_urls, with_present_urls } from './present_urls.ts';

export const UPLOAD_PATH = '/upload';
/** In the data folder, and in the files' URLs. */
export const FILES = 'files';
const MAX_TOKENS_AT_ONCE = 100;
const TOKEN_LIFETIME = 3600_000;

const STORED_NAME = /^[\da-f]{36}(\.(?!tmp$)\w{1,8})?$/;
/** For files whose row is lost. */
const NOBODY = 0;

const random_name = () => randomBytes(18).toString('hex');

/** Whether the URL is that of a file which lies whole in the store at `origin`. */
export function is_uploaded(db: Database, origin: string, file_url: string) {
  const prefix = `${origin}/${FILES}/`;
  return file_url.startsWith(prefix) && !!db.get('select 1 from uploads where name = ?', file_url.slice(prefix.length));
}

/** What it takes to find a file in the store. */
export type StoreContext = Pick<ServiceContext, 'db' | 'url' | 'folder'>;

/** The content of a file in the store. Throws for any other URL. */
export function read_upload({ db, url, folder }: StoreContext, file_url: string) {
  if (!is_uploaded(db, url, file_url)) throw new Error('There is no such file in the store.');
  return readFileSync(join(folder, file_url.slice(url.length)));
}

export const read_document = (context: StoreContext, file_url: string) =>
  with_present_urls(String(read_upload(context, file_url)), context.url);

/**
 * Without its row a file is not served, so that it needs no other name while it is written. Windows would not rename
 * one that a virus scanner is reading.
 */
const note_upload = (db: Database, name: string, user_id: number, data: Buffer) =>
  db.run('insert into uploads values(?, ?, ?)', [name, user_id, sniff_media_type(data)]);

/**
 * A damaged database may have lost the rows of files that are still there. Half a file, which a killed upload leaves, gets
 * one as well: no work names it, since each attempt has a new name.
 */
function note_found_files(db: Database, folder: string) {
  const known = new Set(db.all('select name from uploads').map(({ name }) => name));
  const found = readdirSync(folder).filter((name) => STORED_NAME.test(name) && !known.has(name));
  transaction(db, () => {
    for (const name of found) {
      try {
        note_upload(db, name, NOBODY, readFileSync(join(folder, name)));
      } catch (error) {
        console.warn('A file cannot be read:', String(error));
      }
    }
  });
}

/** Stores what the services have made for a user, and gives its URL. At once: the process may be about to end. */
export function store_now({ db, url, folder }: StoreContext, user_id: number, data: Buffer) {
  const name = random_name();
  const path = join(folder, FILES, name);
  try {
    writeFileSync(path, data, { flush: true });
  } catch (error) {
    rmSync(path, { force: true });
    throw error;
  }
  note_upload(db, name, user_id, data);
  return `${url}/${FILES}/${name}`;
}

/** The content-delivery store. The server names each file, and a token stores one file, once. */
export const uploads: Service = ({ app, db, url, folder, signed_in }) => {
  migrate(db, 'uploads', [
    `create table uploads(
       name text primary key,
       user_id integer not null references users(id),
       media_type text not null
     )`,
  ]);
  const files = join(folder, FILES);
  mkdirSync(files, { recursive: true });
  note_found_files(db, files);

  const tokens = new Map<string, { name: string; user_id: number }>();

  function take_token(token: unknown) {
    const slot = tokens.get(String(token));
    if (!slot) throw refusal(401, 'E_UPLOAD_TOKEN');
    tokens.delete(String(token));
    return slot;
  }

  async function store({ name, user_id }: { name: string; user_id: number }, data: Buffer) {
    const path = join(files, name);
    try {
      await writeFile(path, data, { flush: true });
    } catch (error) {
      // A full disk is no fuller for the attempt.
      await rm(path, { force: true });
      throw error;
    }
    note_upload(db, name, user_id, data);
    return { key: `${FILES}/${name}` };
  }

  app.get('/cdn/qi-niu/tokens/uploading', signed_in, (c) => {
    const wishes = c.req.queries('filePaths') ?? [];
    if (wishes.length > MAX_TOKENS_AT_ONCE) throw bad_input();
    const issued = wishes.map((wish) => {
      const token = random_name();
      const name = random_name() + (extname(wish).match(/^\.\w{1,8}$/)?.[0] ?? '');
      tokens.set(token, { name, user_id: c.var.user_id });
      setTimeout(() => tokens.delete(token), TOKEN_LIFETIME).unref();
      return { token, file_path: `${FILES}/${name}` };
    });
    return c.json({ bucket_url: url, tokens: issued });
  });

  app.post(UPLOAD_PATH, async (c) => {
    const { token, file } = await c.req.parseBody();
    if (!(file instanceof File)) throw bad_input();
    return c.json(await store(take_token(token), Buffer.from(await file.arrayBuffer())));
  });

  app.post(`${UPLOAD_PATH}/putb64/:size/key/:key`, async (c) => {
    const slot = take_token(c.req.header('authorization')?.replace('UpToken ', ''));
    return c.json(await store(slot, Buffer.from(await c.req.text(), 'base64')));
  });

  const serve_file = serveStatic({ root: folder });
  app.get(`/${FILES}/:name`, async (c) => {
    const upload = db.get('select media_type from uploads where name = ?', c.req.param('name'));
    const is_document = upload?.media_type === 'application/json';
    // Its length changes with the URLs in it: nobody can have a part.
    if (is_document) c.req.raw.headers.delete('range');
    const response = upload && (await serve_file(c, async () => {}));
    if (!response) return c.notFound();
    response.headers.set('content-type', String(upload.media_type));
    response.headers.set('cache-control', 'private, max-age=31536000, immutable');
    // The files share the editor's origin: none may act as a page or a script of it.
    response.headers.set(
      'content-security-policy',
      "sandbox; default-src 'none'; style-src 'unsafe-inline'; img-src data:",
    );
    response.headers.set('x-content-type-options', 'nosniff');
    if (!is_document) return response;
    // Hono gives any other response the file's length again.
    c.res = new Response(response.body?.pipeThrough(present_urls(url)), response);
    c.res.headers.delete('content-length');
    return c.res;
  });

  // Files are kept whether or not a work claims them.
  app.post('/orlin/qiniu/upload/business/bind', signed_in, (c) => c.json({}));
};
