import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { type Database, migrate, transaction } from './database.ts';
import { replace_file } from './replace_file.ts';

/** Works, and the documents uploaded for them, name their files by whole URLs. These follow when the port has changed. */
export function follow_port(db: Database, files: string, url: string) {
  migrate(db, 'own_url', [
    `create table own_url(url text not null);
     insert into own_url select substr(url, 1, instr(url, '/files/') - 1) from work_versions order by id desc limit 1`,
  ]);
  const known = db.all('select url from own_url').map((row) => String(row.url));
  if (known.length === 1 && known[0] === url) return;
  // Noted first: when the program ends among the files, some have this URL already, and the next start may get another.
  if (!known.includes(url)) db.run('insert into own_url values(?)', url);
  const earlier = known.filter((one) => one !== url);
  for (const one of earlier) replace_in_documents(db, files, `${one}/`, `${url}/`);
  transaction(db, () => {
    for (const one of earlier) replace_in_tables(db, `${one}/`, `${url}/`);
    db.run('delete from own_url where url != ?', url);
  });
}

function replace_in_documents(db: Database, files: string, from: string, to: string) {
  for (const { name } of db.all(`select name from uploads where media_type = 'application/json'`)) {
    const file = join(files, String(name));
    const text = read_document(file);
    if (text?.includes(from)) replace_file(file, text.replaceAll(from, to));
  }
}

/** One that is missing or unreadable keeps the others from nothing. */
function read_document(file: string) {
  try {
    return readFileSync(file, 'utf8');
  } catch (error) {
    console.warn('A document cannot be read:', String(error));
    return undefined;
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
