import {
  accessSync,
  closeSync,
  constants,
  existsSync,
  fsyncSync,
  openSync,
  realpathSync,
  renameSync,
  rmSync,
  writeFileSync,
} from 'node:fs';

/** Replaces a file only by a whole new one: whatever happens meanwhile, the old or the new text is there. */
export function write_safely(path: string, text: string) {
  const is_new = !existsSync(path);
  const target = is_new ? path : realpathSync(path);
  // A file that is protected against writing could still be replaced.
  if (!is_new) accessSync(target, constants.W_OK);
  // Always the same name, so that what a killed program leaves is gone after the next save.
  const draft = `${target}.tmp`;
  try {
    const file = openSync(draft, 'w');
    try {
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
