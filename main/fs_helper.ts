import { createHash } from 'node:crypto';
import { existsSync, readFileSync, renameSync, statSync } from 'node:fs';
import { basename, dirname, extname, join } from 'node:path';
import type { FsHelper } from './desktop_api.ts';
import { write_safely } from './write_safely.ts';

/** Projects, and packages of single actors and scenes. Some memory sticks write all names in capitals. */
export const is_tpx_file = (path: string) => /^\.tpxp?4?$/i.test(extname(path));

/** The page reaches these files and no others. */
function own_file(path: string) {
  if (!is_tpx_file(path)) throw new Error(`${basename(path)} is no project file.`);
  return path;
}

/** Where case doesn't count, "Game" and "game" are one file. */
const is_other_file = (path: string, than: string) =>
  existsSync(path) && statSync(path, { bigint: true }).ino !== statSync(than, { bigint: true }).ino;

const digest = (content: string | Buffer) => createHash('sha256').update(content).digest('hex');

/** Nothing for a file that is gone, or that cannot be read just now. */
function digest_on_disk(path: string) {
  try {
    return digest(readFileSync(own_file(path)));
  } catch {
    return undefined;
  }
}

export function create_fs_helper(): FsHelper {
  let remembered = '';
  /** Of each file as it was last read or written here: somebody else may write it at any moment after that. */
  const seen = new Map<string, string>();
  /** Of each file with the content that its project has. A save may end when another project is open. */
  const known = new Map<string, string | undefined>();
  return {
    set_path(path) {
      remembered = path;
      known.set(path, seen.get(path));
    },
    get_path: () => remembered,
    clear_path() {
      remembered = '';
    },
    exists: existsSync,
    write_file(path, text) {
      write_safely(own_file(path), text);
      seen.set(path, digest(text));
    },
    has_changed(path) {
      const present = known.get(path) && digest_on_disk(path);
      return Boolean(present) && present !== known.get(path);
    },
    get_file_name: () => basename(remembered),
    get_dir_path: () => dirname(remembered),
    rename_file(new_name) {
      const path = join(dirname(remembered), basename(new_name));
      if (is_other_file(path, remembered)) throw new Error(`${basename(path)} exists already.`);
      renameSync(own_file(remembered), own_file(path));
      known.set(path, known.get(remembered));
      remembered = path;
      return new_name;
    },
    read_file(path) {
      const content = readFileSync(own_file(path));
      seen.set(path, digest(content));
      // Without the byte order mark that some editors put first.
      return new TextDecoder().decode(content);
    },
  };
}
