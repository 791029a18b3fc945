import { renameSync, rmSync, writeFileSync } from 'node:fs';
import { retry_busy } from './retry_busy.ts';

/** Whatever happens meanwhile, the old or the new content is there, and never half of it. */
export function replace_file(path: string, content: string) {
  const draft = `${path}.tmp`;
  try {
    writeFileSync(draft, content, { flush: true });
    retry_busy(() => renameSync(draft, path));
  } catch (error) {
    // A full disk is no fuller for the attempt.
    rmSync(draft, { force: true });
    throw error;
  }
}
