import { DatabaseSync } from '@photostructure/sqlite';
import { plain_text } from './plain_text.ts';

type Statement = ReturnType<InstanceType<typeof DatabaseSync>['prepare']>;
type Value = string | number | boolean | null | Uint8Array;
/** One value, one for each `?`, or those that the statement names. */
type Values = Value | Value[] | Record<string, Value>;
type Row = Record<string, Value>;

/** Fails on a damaged database. Reading the outcome would take a statement, which keeps the file open for a while. */
const CHECK = `
  create temp table damage(found text check(found = 'ok'));
  insert into damage select quick_check from pragma_quick_check;
  drop table damage`;
const spread = (values: Values = []) => (Array.isArray(values) ? values : [values as Value & Record<string, Value>]);

/** A database that belongs to this process alone. */
export class Database {
  private readonly db: InstanceType<typeof DatabaseSync>;
  private readonly statements = new Map<string, Statement>();
  readonly file: string;

  constructor(file: string) {
    this.file = file;
    this.db = new DatabaseSync(file, { enableForeignKeyConstraints: false });
    // Its own `lower` knows no letters with accents.
    this.db.function('plain', { deterministic: true }, (text: unknown) => plain_text(String(text)));
    try {
      // An exclusive lock does without the shared memory that a network folder has not.
      this.exec('pragma locking_mode = exclusive; pragma journal_mode = wal; pragma synchronous = full');
      this.exec(CHECK);
      this.exec('create table if not exists migrations(service text primary key, done integer not null)');
    } catch (error) {
      this.db.close();
      throw error;
    }
  }

  private statement(sql: string) {
    const statement = this.statements.get(sql) ?? this.db.prepare(sql);
    this.statements.set(sql, statement);
    return statement;
  }

  exec(sql: string) {
    this.db.exec(sql);
  }

  /** The first row; null when there is none. */
  get(sql: string, values?: Values): Row | null {
    return (this.statement(sql).get(...spread(values)) as Row | undefined) ?? null;
  }

  all(sql: string, values?: Values) {
    return this.statement(sql).all(...spread(values)) as Row[];
  }

  run(sql: string, values?: Values) {
    return this.statement(sql).run(...spread(values));
  }

  get is_in_transaction() {
    return this.db.isTransaction;
  }

  close() {
    if (!this.db.isOpen) return;
    try {
      // Prepared statements hold the lock until they are collected, unless it is given up before.
      this.exec('pragma journal_mode = delete; pragma locking_mode = normal; select * from migrations');
    } catch (error) {
      console.warn('The database could not be tidied up, which the next start makes good:', error);
    }
    this.db.close();
  }
}

/** All of `work` is on disk afterwards, or none of it. It must not wait for anything. */
export function transaction<T>(db: Database, work: () => T): T {
  db.exec('begin');
  try {
    const result = work();
    db.exec('commit');
    return result;
  } finally {
    if (db.is_in_transaction) db.exec('rollback');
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
