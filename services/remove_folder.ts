import { rmSync } from 'node:fs';

/** Removes a test's folder. Windows removes no open file, as a database is until its statements are collected. */
export function remove_folder(path: string) {
  try {
    rmSync(path, { recursive: true, force: true });
  } catch (error) {
    if (process.platform !== 'win32') throw error;
  }
}
