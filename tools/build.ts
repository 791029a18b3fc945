import { existsSync, mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { pathToFileURL } from 'node:url';
import type { InlineConfig } from 'vite';
import { retry_busy } from '../services/retry_busy.ts';
import { dev_pages } from './dev_pages.ts';
import { fingerprint } from './fingerprint.ts';
import { license_notices } from './license_notices.ts';

const STAMP = 'build/fingerprint';
const PARTS = 'build/page/assets';
/** Has the parts of the build before: a page that was open during an update still loads some of them. */
export const EARLIER_PAGE = '.cache/earlier_page';
const sources = ['index.html', 'src', 'dev', 'packages', 'resources', 'main', 'services', 'tools', 'package-lock.json'];

/** Builds the editor's page, the development pages and the desktop main process, unless that has been done. */
export async function build_all() {
  const now = fingerprint(...sources, 'vite.config.ts', 'vite.main.config.ts', 'vite.phone.config.ts');
  if (existsSync(STAMP) && readFileSync(STAMP, 'utf8') === now) return;
  // No page was opened from a build that was cut short.
  if (existsSync(STAMP) && existsSync(PARTS)) {
    rmSync(EARLIER_PAGE, { recursive: true, force: true });
    mkdirSync(EARLIER_PAGE, { recursive: true });
    retry_busy(() => renameSync(PARTS, `${EARLIER_PAGE}/assets`));
  }
  rmSync('build', { recursive: true, force: true });
  // Whoever builds first, a test perhaps, builds what users get.
  process.env.NODE_ENV = 'production';
  // What the bundler no longer uses is free at once: a fifth less memory, for some more seconds.
  process.env.MIMALLOC_PURGE_DELAY = '0';
  const { build } = await import('vite');
  // No warnings for whoever starts the editor: how the build spends its time, and the `eval` in a library. The linter finds ours.
  const rolldownOptions = { checks: { pluginTimings: false, eval: false } };
  const quietly: InlineConfig = { logLevel: 'warn', build: { rolldownOptions }, worker: { rolldownOptions } };
  // Side by side they would hardly be sooner, and take far more memory.
  await build(quietly);
  // The page empties its folder, in which the phone's has its own.
  await build({ ...quietly, configFile: 'vite.phone.config.ts' });
  if (dev_pages.length) await build({ ...quietly, mode: 'pages' });
  await build({ ...quietly, configFile: 'vite.main.config.ts' });
  writeFileSync('build/page/third_party_licenses.txt', license_notices());
  writeFileSync(STAMP, now);
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) await build_all();
