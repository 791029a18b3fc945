import { closeSync, existsSync, fsyncSync, openSync, readdirSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { Database } from './database.ts';
import { has_schema, is_damaged, rescue_rows } from './rescue_rows.ts';
import { retry_busy } from './retry_busy.ts';
import { forget_schema, restore_schema } from './schema_copy.ts';

/** Opens the folder's database. A damaged one makes room for a new one, which gets what can still be read. */
export function open_database(folder: string): { db: Database; damaged_file?: string } {
  const file = join(folder, 'services.db');
  // The process may end at any moment of a rescue. As long as the database is missing, the next start does it again.
  if (existsSync(file) || !newest_damaged(folder)) {
    try {
      return { db: new Database(file) };
    } catch (error) {
      if (!is_damaged(error)) throw error;
      const damaged_file = join(folder, name_for_damaged(newest_damaged(folder)));
      retry_busy(() => renameSync(file, damaged_file));
    }
  }
  const damaged_file = join(folder, newest_damaged(folder) ?? '');
  if (existsSync(`${file}-wal`)) retry_busy(() => renameSync(`${file}-wal`, `${damaged_file}-wal`));
  console.warn(`The database was damaged. What can be read of it is taken over; it is kept as ${damaged_file}`);
  rescue(folder, damaged_file, file);
  return { db: new Database(file), damaged_file };
}

const newest_damaged = (folder: string) =>
  readdirSync(folder)
    .filter((name) => /^services damaged .*\.db$/.test(name))
    .sort()
    .at(-1);

/** Comes after the newest, also when the clock has been set back. */
function name_for_damaged(newest = '') {
  const name = `services damaged ${new Date().toISOString().slice(0, 19).replaceAll(':', '.')}.db`;
  return name > newest ? name : newest.replace(/\.db$/, 'a.db');
}

function rescue(folder: string, damaged_file: string, file: string) {
  const draft = `${file}.rescue`;
  rmSync(draft, { force: true });
  try {
    if (!has_schema(damaged_file)) restore_schema(folder, damaged_file);
    rescue_rows(damaged_file, draft);
    const written = retry_busy(() => openSync(draft, 'r+'));
    fsyncSync(written);
    closeSync(written);
  } catch (error) {
    // A full disk is no fuller for the attempt.
    rmSync(draft, { force: true });
    throw error;
  }
  forget_schema(folder);
  retry_busy(() => renameSync(draft, file));
}
