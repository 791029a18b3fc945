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
  type Stats,
  statSync,
  writeFileSync,
} from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { retry_busy } from '../services/retry_busy.ts';

/** Always the same name, so that what a killed program leaves is gone after the next save; short, however long the file's. */
const draft_of = (path: string) =>
  join(dirname(path), `.${createHash('sha256').update(basename(path)).digest('hex').slice(0, 16)}.tmp`);

const is_one_of = (error: unknown, codes: string[]) => codes.includes((error as NodeJS.ErrnoException).code ?? '');

/** Tells whether the file system has done it. Many network folders and memory cards know no owners or permissions. */
function attempt(request: () => void) {
  try {
    request();
    return true;
  } catch {
    return false;
  }
}

/** Whoever could read and write the old file can do so with the new one, and nobody else. */
function keep_access(file: number, { uid, gid, mode }: Stats) {
  // Only its owner may give a file away, and to no group but their own.
  attempt(() => fchownSync(file, uid, gid)) || attempt(() => fchownSync(file, -1, gid));
  attempt(() => fchmodSync(file, mode));
}

/** Waits until the disk has it. A file system that knows no such wish writes all the same; a full one says so here. */
function flush(file: number) {
  try {
    fsyncSync(file);
  } catch (error) {
    if (!is_one_of(error, ['EINVAL', 'ENOSYS', 'ENOTSUP', 'EOPNOTSUPP', 'EPERM'])) throw error;
  }
}

/** A name, too, outlasts a power cut only once its folder has been written. Windows opens no folder, and needs none of this. */
function flush_folder(path: string) {
  attempt(() => {
    const folder = openSync(path, 'r');
    attempt(() => fsyncSync(folder));
    closeSync(folder);
  });
}

function write_draft(draft: string, text: string, old_file?: Stats) {
  // Another user's, left by a killed program, could not be written over.
  rmSync(draft, { force: true });
  const file = openSync(draft, 'w', old_file?.mode);
  try {
    if (old_file) keep_access(file, old_file);
    writeFileSync(file, text);
    flush(file);
  } finally {
    closeSync(file);
  }
}

/** Some network folders never replace a file: there the old one steps aside first. */
function replace(draft: string, target: string) {
  try {
    retry_busy(() => renameSync(draft, target));
  } catch (error) {
    const aside = `${draft}.old`;
    if (!existsSync(target) || !attempt(() => renameSync(target, aside))) throw error;
    if (!attempt(() => renameSync(draft, target))) {
      renameSync(aside, target);
      throw error;
    }
    rmSync(aside, { force: true });
  }
}

/** Replaces a file only by a whole new one: whatever happens meanwhile, the old or the new text is there. */
export function write_safely(path: string, text: string) {
  const is_new = !existsSync(path);
  const target = is_new ? path : realpathSync(path);
  // A file that is protected against writing could still be replaced.
  if (!is_new) accessSync(target, constants.W_OK);
  const draft = draft_of(target);
  try {
    write_draft(draft, text, is_new ? undefined : statSync(target));
    replace(draft, target);
  } catch (error) {
    rmSync(draft, { force: true });
    throw error;
  }
  flush_folder(dirname(target));
}
