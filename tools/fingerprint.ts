import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync, statSync } from 'node:fs';
import { join } from 'node:path';

const MADE_FOLDERS = new Set(['node_modules', 'build', '.git', '.cache']);

/** One text for the contents of all files under the paths: equal as long as none of them changes. */
export function fingerprint(...paths: string[]) {
  const hash = createHash('sha1').update(process.version);
  const add = (path: string) => {
    if (statSync(path).isFile()) hash.update(`${path}\0`).update(readFileSync(path));
    else for (const name of readdirSync(path).sort()) if (!MADE_FOLDERS.has(name)) add(join(path, name));
  };
  for (const path of paths) if (existsSync(path)) add(path);
  return hash.digest('hex');
}
