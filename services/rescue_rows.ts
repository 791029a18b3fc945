import { DatabaseSync } from '@photostructure/sqlite';

type Source = InstanceType<typeof DatabaseSync>;

const code_of = (error: unknown) => Number((error as { errcode?: number }).errcode);

/** SQLite's result codes for a damaged file, a check that fails, and a file that is no database. */
const DAMAGED = [11, 19, 26];
/** The disk itself gives up, or ends too early. */
const READ_ERRORS = [266, 522];
export const is_damaged = (error: unknown) =>
  DAMAGED.includes(code_of(error) & 0xff) || READ_ERRORS.includes(code_of(error));

/** Else SQLite reads nothing of a file that has lost its end, or lies in a network folder. */
const READ_DAMAGED = 'pragma locking_mode = exclusive; pragma writable_schema = on';

/** The content of the file is not to blame when it is locked, memory or disk is full, or nothing can be written. */
const OBSTACLES = [5, 7, 8, 10, 13, 14];

/** Gives false when damage ends it. An obstacle is an error. */
function read_while_possible(read: () => void) {
  try {
    read();
    return true;
  } catch (error) {
    const is_obstacle = OBSTACLES.includes(code_of(error) & 0xff) && !is_damaged(error);
    if ((error as NodeJS.ErrnoException).code !== 'ERR_SQLITE_ERROR' || is_obstacle) throw error;
    return false;
  }
}

const quoted = (name: string) => `"${name.replaceAll('"', '""')}"`;
const names = (db: Source, sql: string): string[] =>
  db
    .prepare(sql)
    .all()
    .map(({ name }) => name);

/** Copies what can still be read of a damaged database into a new file. */
export function rescue_rows(damaged_file: string, new_file: string) {
  const source = new DatabaseSync(damaged_file, { defensive: false });
  // Statements keep their file open until they are collected, and Windows renames no open file: this one has no name.
  const copy = new DatabaseSync('', { enableForeignKeyConstraints: false });
  try {
    source.exec(READ_DAMAGED);
    copy.exec('begin');
    copy_schema(source, copy);
    // The counters come first, so that no id is given a second time.
    const tables = `select name from sqlite_master where type = 'table' order by name = 'sqlite_sequence' desc`;
    for (const table of names(copy, tables)) copy_table(source, copy, table);
    // Without the list of schema steps, the rest could not be used.
    const has_steps = names(copy, tables).includes('migrations') && copy.prepare('select 1 from migrations').get();
    copy.exec(has_steps ? 'commit' : 'rollback');
    copy.exec(`vacuum into '${new_file.replaceAll("'", "''")}'`);
  } finally {
    source.close();
    copy.close();
  }
}

/** Whether its tables can be found. */
export function has_schema(file: string) {
  const db = new DatabaseSync(file, { defensive: false });
  try {
    return read_while_possible(() => db.exec(`${READ_DAMAGED}; select * from sqlite_master`));
  } finally {
    db.close();
  }
}

function copy_schema(source: Source, copy: Source) {
  const parts = `select sql from sqlite_master where sql is not null and name not like 'sqlite_%' order by type desc`;
  read_while_possible(() => {
    for (const { sql } of source.prepare(parts).all()) read_while_possible(() => copy.exec(sql));
  });
}

function copy_table(source: Source, copy: Source, table: string) {
  const name = quoted(table);
  const columns = names(copy, `select name from pragma_table_info('${table}')`).map(quoted);

  /** Gives false when damage ends it; `note` hears of each row. */
  function copy_rows(read: string[], rest: string, note?: (rowid: number) => void) {
    // An account that only the index of its number still names gets another nickname later.
    const empty = columns.filter((column) => column === '"nickname"' && !read.includes(column));
    const values = ['?', ...read.map(() => '?'), ...empty.map(() => "''")];
    const insert = copy.prepare(`insert or ignore into ${name}(${['rowid', ...read, ...empty]}) values(${values})`);
    return read_while_possible(() => {
      const rows = source.prepare(`select ${['rowid', ...read]} from ${name} ${rest}`);
      rows.setReturnArrays(true);
      rows.setReadBigInts(true);
      for (const row of rows.iterate() as Iterable<unknown[]>) {
        insert.run(...row);
        note?.(Number(row[0]));
      }
    });
  }

  /** The first row that has not been read. */
  let next = 0;
  const note = (rowid: number) => {
    next = rowid + 1;
  };
  let is_end = copy_rows(columns, 'order by rowid', note);
  if (is_end) return;
  // Leaps over damaged pages, further each time, and reads from behind what was leapt over.
  for (let leap = 1; !is_end && leap < 2 ** 50; ) {
    const [from, to] = [next, next + leap];
    is_end = copy_rows(columns, `where rowid >= ${to} order by rowid`, note);
    const is_over = is_end || next > from;
    if (is_over) copy_rows(columns, `where rowid >= ${from} and rowid < ${to} order by rowid desc`);
    leap = is_over ? 1 : leap * 2;
  }
  // What is lost may stand in an index, too. Those that have most of a row come first.
  const indexes = `select name from pragma_index_list('${table}')
    order by (select count(*) from pragma_index_info(name)) desc`;
  for (const index of names(copy, indexes)) {
    const indexed = names(copy, `select name from pragma_index_info('${index}')`).map(quoted);
    for (const order of ['asc', 'desc'])
      copy_rows(indexed, `indexed by ${quoted(index)} order by ${indexed.map((column) => `${column} ${order}`)}`);
  }
}
