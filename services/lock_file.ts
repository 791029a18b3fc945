import { truncateSync } from 'node:fs';
import { DatabaseSync } from '@photostructure/sqlite';

const BUSY = 5;
const NO_DATABASE = 26;

export type Lock = { release(): void };

/** A lock whose object is collected would be lost. */
const held = new Set<object>();

/**
 * Locks a file against all other processes, on a network folder also those of other computers; gives nothing when one
 * of them has it. The system ends the lock with the process. Node has no such locks, but SQLite brings them along.
 */
export function lock_file(path: string): Lock | undefined {
  const db = new DatabaseSync(path);
  try {
    db.exec('pragma journal_mode = memory; begin exclusive');
  } catch (error) {
    db.close();
    const { errcode } = error as { errcode?: number };
    if (errcode === BUSY) return undefined;
    if (errcode !== NO_DATABASE) throw error;
    // It should be empty. Whoever has the lock keeps it.
    truncateSync(path);
    return lock_file(path);
  }
  held.add(db);
  return {
    release() {
      held.delete(db);
      db.close();
    },
  };
}
