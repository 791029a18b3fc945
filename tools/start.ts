import { spawn, spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
import { claim_port, close_server, data_folder } from '../services/port.ts';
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

const folder = data_folder();
// The port comes first: a second start must neither rebuild what the first one serves nor open its database.
const { url, server } = await claim_port(folder).catch((error: Error) => {
  console.error(error.message);
  return process.exit(1);
});
if (server) {
  console.log('Preparing the editor ...');
  await build_all();
}
const electron = has_screen && find_electron();
if (electron) {
  // The desktop process runs the services itself.
  if (server) await close_server(server);
  open_window(electron);
} else {
  if (server) start_services(server, { folder, pages: ['build/page', 'build/dev'] });
  const hint = server
    ? 'There is no desktop window here, so it runs in a browser. Ctrl+C ends it.'
    : 'It was running already.';
  console.log(`Tavlon is open at ${url}\n${hint}`);
  if (has_screen) open_browser(url);
}
