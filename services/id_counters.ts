import type { Database } from './database.ts';

/** From now on the table gives only ids above this one. */
export function raise_counter(db: Database, table: string, id: number) {
  const counter = 'select 1 from sqlite_sequence where name = ?';
  if (!db.get(counter, table)) db.run('insert into sqlite_sequence values(?, ?)', [table, id]);
  db.run('update sqlite_sequence set seq = ? where name = ? and seq < ?', [id, table, id]);
}

/**
 * A damaged database may have lost rows whose ids others still name, and its counters too. Whoever got such an id would
 * get the works or the history that go with it.
 */
export function raise_counters(db: Database) {
  const references = db.all(
    `select t.name as "table", r."from" as "column", r."table" as target
     from sqlite_master t, pragma_foreign_key_list(t.name) r
     where t.type = 'table' and r."table" in (select name from sqlite_master where sql like '%autoincrement%')`,
  );
  for (const { table, column, target } of references) {
    const highest = Number(db.get(`select max(${column}) as id from ${table}`)?.id ?? 0);
    raise_counter(db, String(target), highest);
  }
}
