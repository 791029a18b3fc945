import { type Database, transaction } from './database.ts';

/** Their rows are large and change with every edit; what is in them is also saved as versions. */
const NOT_MIRRORED = ['shared_documents', 'shared_operations'];

/**
 * Gives each table an index of all its columns. So every row stands on two pages, and a damaged one loses none: a rescue
 * reads the other.
 */
export function mirror_tables(db: Database) {
  const tables = db.all(`select name from sqlite_schema where type = 'table' and name not like 'sqlite_%'`);
  transaction(db, () => {
    for (const { name } of tables) {
      if (NOT_MIRRORED.includes(String(name))) continue;
      const columns = db.all('select name from pragma_table_info(?)', String(name)).map((column) => column.name);
      const index = `${name}_mirror`;
      const sql = `CREATE INDEX ${index} on ${name}(${columns.join()})`;
      if (db.get('select sql from sqlite_schema where name = ?', index)?.sql === sql) continue;
      db.exec(`drop index if exists ${index}; ${sql}`);
    }
  });
}
