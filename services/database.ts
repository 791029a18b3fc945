import { rmSync } from 'node:fs';
import { join } from 'node:path';
import sqlite from 'node-sqlite3-wasm';

export type Database = sqlite.Database;

/** Only for the process that holds the folder's port: a lock found here is then a dead process's. */
export function open_database(folder: string): Database {
  const file = join(folder, 'services.db');
  rmSync(`${file}.lock`, { recursive: true, force: true });
  const db = new sqlite.Database(file);
  // In this order. With the default journal, this build of SQLite keeps half of a killed transaction.
  db.exec('pragma locking_mode=exclusive; pragma journal_mode=wal; pragma synchronous=full');
  db.exec('create table if not exists migrations(service text primary key, done integer not null)');
  return db;
}

/** All of `work` is on disk afterwards, or none of it. It must not wait for anything. */
export function transaction<T>(db: Database, work: () => T): T {
  db.exec('begin');
  try {
    const result = work();
    db.exec('commit');
    return result;
  } finally {
    if (db.inTransaction) db.exec('rollback');
  }
}

/** Runs those of a service's schema steps that this database has not seen. Append steps; never edit a released one. */
export function migrate(db: Database, service: string, steps: string[]) {
  const done = Number(db.get('select done from migrations where service = ?', service)?.done ?? 0);
  if (done >= steps.length) return;
  transaction(db, () => {
    for (const step of steps.slice(done)) db.exec(step);
    db.run('insert or replace into migrations values(?, ?)', [service, steps.length]);
  });
}
