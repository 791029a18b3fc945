import { DatabaseSync } from '@photostructure/sqlite';
import { type Database, transaction } from './database.ts';

type Source = InstanceType<typeof DatabaseSync>;

/** Copies what can still be read of a damaged database into an empty one: all tables, or nothing. */
export function rescue_rows(damaged_file: string, db: Database) {
  const source: Source = new DatabaseSync(damaged_file, { defensive: false });
  try {
    // Else SQLite reads nothing of a file that has lost its end.
    source.exec('pragma writable_schema = on');
    transaction(db, () => {
      const parts = source.prepare(
        `select type, name, sql from sqlite_master where sql is not null and name not like 'sqlite_%' order by type desc`,
      );
      for (const { type, name, sql } of parts.all()) {
        if (name !== 'migrations') db.exec(sql);
        if (type === 'table') copy_rows(source, db, name);
      }
    });
  } catch (error) {
    console.error('Nothing could be read of the damaged database:', error);
  } finally {
    source.close();
  }
}

/** From both ends: what lies behind a damaged page is not lost with it. */
function copy_rows(source: Source, db: Database, table: string) {
  for (const order of ['asc', 'desc']) {
    try {
      for (const row of source.prepare(`select * from ${table} order by rowid ${order}`).iterate()) {
        const values = Object.values(row as Record<string, string>);
        db.run(`insert or ignore into ${table} values(${values.map(() => '?').join()})`, values);
      }
      return;
    } catch (error) {
      // Without its list of schema steps, the rest could not be used.
      if (table === 'migrations') throw error;
    }
  }
}
