import { spawn, spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import { claim_folder, data_folder, release_folder } from '../services/claim_folder.ts';
import { start_services } from '../services/server.ts';
import { build_all } from './build.ts';

const has_screen = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;

/** The path of the desktop window's program, which is fetched once; nothing where it cannot be had. */
function find_electron(): string | undefined {
  const { resolve } = createRequire(import.meta.url);
  if (spawnSync(process.execPath, [resolve('electron/install.js')], { stdio: 'ignore' }).status !== 0) return undefined;
  return createRequire(import.meta.url)('electron');
}

function open_browser(url: string) {
  const [command = '', ...args] = { darwin: ['open'], win32: ['cmd', '/c', 'start', ''] }[
    process.platform as string
  ] ?? ['xdg-open'];
  spawn(command, [...args, url], { stdio: 'ignore', detached: true })
    .on('error', () => {})
    .unref();
}

function open_window(electron: string) {
  // Chromium refuses to shut itself in when it runs as root.
  const args = process.getuid?.() === 0 ? ['--no-sandbox'] : [];
  const window = spawn(electron, [...args, 'build/main/main.cjs', ...process.argv.slice(2)], { stdio: 'inherit' });
  window.on('close', (code) => process.exit(code ?? 0));
}

// The folder comes first: a second start must not rebuild what the first one serves.
const folder = data_folder();
const claim = await claim_folder(folder).catch((error: Error) => {
  console.error(error.message);
  return process.exit(1);
});
const is_first = 'server' in claim;
if (is_first) {
  console.log('Preparing the editor ...');
  await build_all();
}
const electron = has_screen && find_electron();
if (electron) {
  // The desktop process runs the services itself.
  if (is_first) await release_folder(claim);
  open_window(electron);
} else {
  const { url } = is_first ? start_services(claim.server, { folder, pages: ['build/page', 'build/dev'] }) : claim;
  const hint = is_first
    ? 'There is no desktop window here, so it runs in a browser. Ctrl+C ends it.'
    : 'It was running already.';
  console.log(`Tavlon is open at ${url}\n${hint}`);
  if (has_screen) open_browser(url);
}
