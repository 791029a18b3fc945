import { existsSync, renameSync } from 'node:fs';
import { join } from 'node:path';
import { Database } from './database.ts';
import { rescue_rows } from './rescue_rows.ts';

/** SQLite's result codes for a damaged file, a check that fails, and a file that is no database. */
const DAMAGED = [11, 19, 26];
const is_damaged = (error: unknown) => DAMAGED.includes(Number((error as { errcode?: number }).errcode) & 0xff);

/** Opens the folder's database. A damaged one makes room for a new one, which gets what can still be read. */
export function open_database(folder: string): { db: Database; damaged_file?: string } {
  const file = join(folder, 'services.db');
  try {
    return { db: new Database(file) };
  } catch (error) {
    if (!is_damaged(error)) throw error;
    const damaged_file = set_aside(file);
    console.warn(`The database was damaged. What can be read of it is taken over; it is kept as ${damaged_file}`);
    const db = new Database(file);
    rescue_rows(damaged_file, db);
    return { db, damaged_file };
  }
}

/** Keeps it under a name that tells what it is. */
function set_aside(file: string) {
  const time = new Date().toISOString().slice(0, 19).replaceAll(':', '.');
  const name = file.replace(/\.db$/, ` damaged ${time}.db`);
  for (const part of ['-wal', '']) if (existsSync(file + part)) renameSync(file + part, name + part);
  return name;
}
