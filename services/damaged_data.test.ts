import { closeSync, cpSync, mkdtempSync, openSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { create_session, SESSION_COOKIE } from './accounts/sessions.ts';
import type { Database } from './database.ts';
import { open_database } from './open_database.ts';
import { listen } from './port.ts';
import { remove_folder } from './remove_folder.ts';
import { start_services } from './server.ts';
import { test_user } from './test_user.ts';

const LIST = '/tavlon/r2/work/ide/list?published_status=3&version_no=4&offset=0&limit=11';
const original = mkdtempSync(join(tmpdir(), 'data-'));
afterAll(() => remove_folder(original));

const start = async (folder: string) =>
  start_services(await listen(0, folder), { folder, pages: [], controller_port: 0 });

function add_user(db: Database, phone_number: string) {
  const added = db.run('insert into users(phone_number, nickname) values(?, ?)', [phone_number, 'Child']);
  return Number(added.lastInsertRowid);
}
const sign_in = (db: Database, id: number) => `${SESSION_COOKIE}=${create_session(db, id)}`;
const cookies: string[] = [];

beforeAll(async () => {
  const { url, db, close } = await start(original);
  for (const phone_number of ['13800000001', '13800000002']) {
    const cookie = sign_in(db, add_user(db, phone_number));
    const child = test_user(url, cookie);
    cookies.push(cookie);
    for (const name of ['Cat', 'Dog']) await child.save_work({ name });
  }
  await close();
});

/** Its tables have no mirrors. */
function to_earlier_version(db: Database) {
  for (const { name } of db.all(`select name from sqlite_schema where name like '%_mirror'`))
    db.exec(`drop index ${name}`);
  db.exec(`update migrations set done = done - 1 where service = 'accounts'`);
}

function copy_of(folder: string) {
  const copy = mkdtempSync(join(tmpdir(), 'data-'));
  onTestFinished(() => remove_folder(copy));
  cpSync(folder, copy, { recursive: true });
  return copy;
}

function damaged_copy(table: string, is_earlier: boolean) {
  const sound = copy_of(original);
  const { db } = open_database(sound);
  if (is_earlier) to_earlier_version(db);
  const root = Number(db.get('select rootpage from sqlite_schema where name = ?', table)?.rootpage ?? 1);
  db.close();
  // Windows renames no database that this process has used.
  const folder = copy_of(sound);
  const file = openSync(join(folder, 'services.db'), 'r+');
  writeSync(file, Buffer.alloc(4096, 7), 0, 4096, (root - 1) * 4096);
  closeSync(file);
  return folder;
}

const TABLES = [
  'sqlite_schema',
  'migrations',
  'sqlite_sequence',
  'users',
  'works',
  'work_versions',
  'uploads',
  'sessions',
];
test.each([
  ...TABLES.map((table) => [table, false] as const),
  ...['sqlite_sequence', 'users', 'uploads'].map((table) => [table, true] as const),
])(
  'a damaged page of "%s" costs no child a work, and gives none to another (earlier version: %s)',
  async (...damage) => {
    const { url, db, damaged_file, close } = await start(damaged_copy(...damage));
    onTestFinished(close);
    expect(damaged_file).toBeDefined();
    for (const cookie of cookies) {
      const child = test_user(url, cookie);
      const { items } = await (await child.request('GET', LIST)).json();
      expect(items).toMatchObject([{ name: 'Dog' }, { name: 'Cat' }]);
      const { source_urls } = await (await child.request('GET', `/tavlon/work/ide/load/${items[0].id}`)).json();
      expect(await (await child.request('GET', new URL(source_urls[0]).pathname)).json()).toEqual({});
    }
    const next = add_user(db, '13800000003');
    expect([next, await test_user(url, sign_in(db, next)).save_work({})]).toEqual([3, 100_005]);
  },
);
