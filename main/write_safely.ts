import { createHash } from 'node:crypto';
import {
  accessSync,
  closeSync,
  constants,
  existsSync,
  fchmodSync,
  fchownSync,
  fsyncSync,
  openSync,
  realpathSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { basename, dirname, join } from 'node:path';

/** Always the same name, so that what a killed program leaves is gone after the next save; short, however long the file's. */
const draft_of = (path: string) =>
  join(dirname(path), `.${createHash('sha256').update(basename(path)).digest('hex').slice(0, 16)}.tmp`);

/** Whoever could read and write the old file can do so with the new one, and nobody else. */
function keep_access(file: number, old_file: string) {
  const { uid, gid, mode } = statSync(old_file);
  // Only its owner may give a file away, and to no group but their own.
  for (const owner of [uid, -1]) {
    try {
      fchownSync(file, owner, gid);
      break;
    } catch {}
  }
  fchmodSync(file, mode);
}

/** Replaces a file only by a whole new one: whatever happens meanwhile, the old or the new text is there. */
export function write_safely(path: string, text: string) {
  const is_new = !existsSync(path);
  const target = is_new ? path : realpathSync(path);
  // A file that is protected against writing could still be replaced.
  if (!is_new) accessSync(target, constants.W_OK);
  const draft = draft_of(target);
  try {
    const file = openSync(draft, 'w');
    try {
      if (!is_new) keep_access(file, target);
      writeFileSync(file, text);
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
    renameSync(draft, target);
  } catch (error) {
    rmSync(draft, { force: true });
    throw error;
  }
}
