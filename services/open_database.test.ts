import { closeSync, mkdtempSync, openSync, rmSync, statSync, writeSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { migrate } from './database.ts';
import { open_database } from './open_database.ts';

const PAGE = 4096;
const SCHEMA = ['create table users(name text unique)', 'create table works(id integer primary key, text text)'];

test('of a damaged database everything comes back but what lay on the damaged pages', () => {
  const folder = mkdtempSync(join(tmpdir(), 'data-'));
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  const { db } = open_database(folder);
  migrate(db, 'test', SCHEMA);
  db.run('insert into users values(?)', 'Ben');
  for (let id = 1; id <= 200; id++) db.run('insert into works values(?, ?)', [id, 'x'.repeat(1000)]);
  db.close();
  const file = join(folder, 'services.db');
  const damage = openSync(file, 'r+');
  writeSync(damage, Buffer.alloc(PAGE, 7), 0, PAGE, statSync(file).size / 2 - ((statSync(file).size / 2) % PAGE));
  closeSync(damage);

  const { db: rescued } = open_database(folder);
  onTestFinished(() => rescued.close());
  migrate(rescued, 'test', SCHEMA);
  expect(rescued.all('select name from users')).toEqual([{ name: 'Ben' }]);
  expect(rescued.get('select count(*) as n, min(id) as first, max(id) as last from works')).toMatchObject({
    n: expect.closeTo(197, -1),
    first: 1,
    last: 200,
  });
});
