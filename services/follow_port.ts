import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Database, migrate, transaction } from './database.ts';

/** Works, and the documents uploaded for them, name their files by whole URLs. These follow when the port has changed. */
export function follow_port(db: Database, files: string, url: string) {
  migrate(db, 'own_url', [
    `create table own_url(url text not null);
     insert into own_url select substr(url, 1, instr(url, '/files/') - 1) from work_versions order by id desc limit 1`,
  ]);
  const earlier = db.get('select url from own_url')?.url;
  if (earlier === url) return;
  // Files first: when the program ends among them, the next start goes on.
  if (earlier) replace_in_documents(db, files, `${earlier}/`, `${url}/`);
  transaction(db, () => {
    if (earlier) replace_in_tables(db, `${earlier}/`, `${url}/`);
    db.exec('delete from own_url');
    db.run('insert into own_url values(?)', url);
  });
}

function replace_in_documents(db: Database, files: string, from: string, to: string) {
  for (const { name } of db.all(`select name from uploads where media_type = 'application/json'`)) {
    const file = join(files, String(name));
    const text = readFileSync(file, 'utf8');
    if (!text.includes(from)) continue;
    writeFileSync(`${file}.tmp`, text.replaceAll(from, to), { flush: true });
    renameSync(`${file}.tmp`, file);
  }
}

function replace_in_tables(db: Database, from: string, to: string) {
  const columns = db.all(
    `select t.name as "table", c.name as "column" from sqlite_master t, pragma_table_info(t.name) c
     where t.type = 'table' and c.type = 'TEXT'`,
  );
  for (const { table, column } of columns)
    db.run(`update ${table} set ${column} = replace(${column}, :from, :to) where instr(${column}, :from)`, {
      ':from': from,
      ':to': to,
    });
}
