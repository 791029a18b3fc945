import { createHash } from 'node:crypto';
import { closeSync, fsyncSync, openSync, readFileSync, readSync, rmSync, writeSync } from 'node:fs';
import { join } from 'node:path';
import type { Database } from './database.ts';
import { replace_file } from './replace_file.ts';

type SchemaCopy = {
  /** Changes when a table moves. */
  layout: string;
  page_size: number;
  /** In Base64, by their numbers, which count from 1. */
  pages: Record<string, string>;
};

const COPY = 'schema_copy.json';

function read_copy(folder: string): SchemaCopy | undefined {
  try {
    return JSON.parse(readFileSync(join(folder, COPY), 'utf8'));
  } catch {
    return undefined;
  }
}

/**
 * Nothing can be read of a database without the few pages that say where its tables are. Only schema steps change them,
 * so a copy is made after these.
 */
export function keep_schema(db: Database, folder: string) {
  const numbers = db.all(`select pageno from dbstat where name = 'sqlite_schema'`).map(({ pageno }) => Number(pageno));
  const places = db.all('select rootpage, sql from sqlite_schema');
  const layout = createHash('sha256')
    .update(JSON.stringify([numbers, places]))
    .digest('hex');
  if (read_copy(folder)?.layout === layout) return;
  db.exec('pragma wal_checkpoint(truncate)');
  const page_size = Number(db.get('pragma page_size')?.page_size);
  // Stays open: to close it would end the locks that this process has on the file.
  const file = openSync(db.file, 'r');
  const pages = numbers.map((number) => {
    const page = Buffer.alloc(page_size);
    readSync(file, page, 0, page_size, (number - 1) * page_size);
    return [number, page.toString('base64')];
  });
  const copy: SchemaCopy = { layout, page_size, pages: Object.fromEntries(pages) };
  replace_file(join(folder, COPY), JSON.stringify(copy));
}

/** In another file the tables lie elsewhere. */
export const forget_schema = (folder: string) => rmSync(join(folder, COPY), { force: true });

/** Puts the copied pages back into a database that cannot be read without them. */
export function restore_schema(folder: string, damaged_file: string) {
  const copy = read_copy(folder);
  if (!copy) return;
  const file = openSync(damaged_file, 'r+');
  for (const [number, text] of Object.entries(copy.pages)) {
    const page = Buffer.from(text, 'base64');
    // The first one tells the number of pages, which is out of date. Without it, SQLite goes by the file's size.
    if (number === '1') page.writeUInt32BE(0, 28);
    writeSync(file, page, 0, page.length, (Number(number) - 1) * copy.page_size);
  }
  fsyncSync(file);
  closeSync(file);
}
