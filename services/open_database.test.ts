import { closeSync, cpSync, existsSync, mkdtempSync, openSync, statSync, truncateSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { migrate } from './database.ts';
import { open_database } from './open_database.ts';
import { remove_folder } from './remove_folder.ts';

const PAGE = 4096;
const SCHEMA = ['create table users(name text unique)', 'create table works(id integer primary key, text text)'];

const nothing = () => {};
/** `hear` is called before each change of a folder. */
const changes = vi.hoisted(() => ({ hear: () => {} }));
afterEach(() => {
  changes.hear = nothing;
});
vi.mock('node:fs', async (load) => {
  const fs = await load<typeof import('node:fs')>();
  const heard =
    <Args extends unknown[]>(change: (...args: Args) => void) =>
    (...args: Args) => {
      changes.hear();
      change(...args);
    };
  return { ...fs, renameSync: heard(fs.renameSync), rmSync: heard(fs.rmSync), fsyncSync: heard(fs.fsyncSync) };
});

function create_folder() {
  const folder = mkdtempSync(join(tmpdir(), 'data-'));
  onTestFinished(() => remove_folder(folder));
  return folder;
}

function copy_of(folder: string) {
  const copy = create_folder();
  cpSync(folder, copy, { recursive: true });
  return copy;
}

/** With 200 works, some of which lie on the damaged pages. */
function folder_with_damage(...places: number[]) {
  const sound = create_folder();
  const { db } = open_database(sound);
  migrate(db, 'test', SCHEMA);
  db.run('insert into users values(?)', 'Ben');
  for (let id = 1; id <= 200; id++) db.run('insert into works values(?, ?)', [id, 'x'.repeat(1000)]);
  db.close();
  // Windows renames no database that this process has used.
  const folder = copy_of(sound);
  const file = join(folder, 'services.db');
  const damaged = openSync(file, 'r+');
  const pages = statSync(file).size / PAGE;
  for (const place of places) writeSync(damaged, Buffer.alloc(PAGE, 7), 0, PAGE, Math.floor(pages * place) * PAGE);
  closeSync(damaged);
  return folder;
}

function read(folder: string) {
  const { db, damaged_file } = open_database(folder);
  migrate(db, 'test', SCHEMA);
  const works = db.all('select id from works order by id').map(({ id }) => Number(id));
  const users = db.all('select name from users').map(({ name }) => name);
  db.close();
  return { users, works, damaged_file };
}

test('of a damaged database everything comes back but what lay on the damaged pages', () => {
  const { users, works } = read(folder_with_damage(0.3, 0.7));
  expect(users).toEqual(['Ben']);
  expect(works.length).toBeGreaterThan(190);
  expect(works.length).toBeLessThan(200);
});

test('a rescue that ends at any moment is done again, and loses nothing', () => {
  const folder = folder_with_damage(0.5);
  const moments: string[] = [];
  function keep_moment() {
    const moment = copy_of(folder);
    moments.push(moment);
    return moment;
  }
  changes.hear = () => {
    keep_moment();
    const draft = join(keep_moment(), 'services.db.rescue');
    if (existsSync(draft)) truncateSync(draft, 2 * PAGE);
  };
  const { works } = read(folder);
  changes.hear = nothing;
  expect(moments.length).toBeGreaterThan(6);
  for (const moment of moments) expect(read(moment).works).toEqual(works);
});
