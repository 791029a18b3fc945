import { type Database, migrate, transaction } from './database.ts';

/** Works name their files by whole URLs. These follow when the port has changed; for documents see `present_urls.ts`. */
export function follow_port(db: Database, url: string) {
  migrate(db, 'own_url', [
    `create table own_url(url text not null);
     insert into own_url select substr(url, 1, instr(url, '/files/') - 1) from work_versions order by id desc limit 1`,
  ]);
  // An earlier version that was cut short has left two.
  const known = db.all('select url from own_url').map((row) => String(row.url));
  if (known.length === 1 && known[0] === url) return;
  transaction(db, () => {
    for (const one of known) if (one !== url) replace_in_tables(db, `${one}/`, `${url}/`);
    db.run('delete from own_url');
    db.run('insert into own_url values(?)', url);
  });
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
