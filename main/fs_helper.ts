import { createHash } from 'node:crypto';
import { existsSync, readFileSync, renameSync, statSync } from 'node:fs';
import { basename, dirname, extname, join } from 'node:path';
import type { FsHelper } from './desktop_api.ts';
import { write_safely } from './write_safely.ts';

/** Projects, and packages of single actors and scenes. */
export const is_tpx_file = (path: string) => ['.tpx', '.tpx4', '.tpxp', '.tpxp4'].includes(extname(path));

/** The page reaches these files and no others. */
function own_file(path: string) {
  if (!is_tpx_file(path)) throw new Error(`${basename(path)} is no project file.`);
  return path;
}

/** Where case doesn't count, "Game" and "game" are one file. */
const is_other_file = (path: string, than: string) =>
  existsSync(path) && statSync(path, { bigint: true }).ino !== statSync(than, { bigint: true }).ino;

/** Nothing for what is no file of ours, or is gone. */
function digest(path: string) {
  try {
    return createHash('sha256')
      .update(readFileSync(own_file(path)))
      .digest('hex');
  } catch {
    return undefined;
  }
}

export function create_fs_helper(): FsHelper {
  let remembered = '';
  /** Of each file as it was last opened or written here. */
  const known = new Map<string, string | undefined>();
  const note = (path: string) => void known.set(path, digest(path));
  return {
    set_path(path) {
      remembered = path;
      note(path);
    },
    get_path: () => remembered,
    clear_path() {
      remembered = '';
    },
    exists: existsSync,
    write_file(path, text) {
      write_safely(own_file(path), text);
      note(path);
    },
    has_changed: (path) => known.has(path) && digest(path) !== known.get(path),
    get_file_name: () => basename(remembered),
    get_dir_path: () => dirname(remembered),
    rename_file(new_name) {
      const path = join(dirname(remembered), basename(new_name));
      if (is_other_file(path, remembered)) throw new Error(`${basename(path)} exists already.`);
      renameSync(own_file(remembered), own_file(path));
      remembered = path;
      note(path);
      return new_name;
    },
    read_file: (path) => readFileSync(own_file(path), 'utf8'),
  };
}
