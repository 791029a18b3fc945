import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createRequire } from 'node:module';
import { setTimeout as wait } from 'node:timers/promises';
import { claim_folder, data_folder, release_folder } from '../services/claim_folder.ts';
import { find_local_ip } from '../services/phone_controller/host_data.ts';
import { LOOPBACK, url_of } from '../services/port.ts';
import { start_services } from '../services/server.ts';
import { build_all, EARLIER_PAGE } from './build.ts';

/** Lets everybody in the local network in. Without the `--` before it, which PowerShell may drop, npm keeps the option. */
const is_host = process.argv.includes('--host') || process.env.npm_config_host === 'true';
const has_screen = process.platform !== 'linux' || process.env.DISPLAY || process.env.WAYLAND_DISPLAY;

/** So long (ms) the editor, once it is built, waits for the desktop window's program. */
const PATIENCE = 30_000;

/** The path of the desktop window's program, which is fetched once; nothing where it cannot be had. */
async function find_electron(): Promise<string | undefined> {
  const require = createRequire(import.meta.url);
  const installer = ['--import', 'tsx', '--import', './tools/keep_download.ts', require.resolve('electron/install.js')];
  const install = spawn(process.execPath, installer, { stdio: ['ignore', 'inherit', 'ignore', 'ipc'] });
  const [status] = await once(install, 'exit');
  return status === 0 ? require('electron') : undefined;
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

function give_up(reason: string) {
  console.error(reason);
  return process.exit(1);
}

const address = is_host ? await find_local_ip() : LOOPBACK;
if (!address)
  give_up('This computer is in no network, so nobody else could open Tavlon. Join one, or start without --host.');

// The folder comes first: a second start must not rebuild what the first one serves.
const folder = data_folder();
const claim = await claim_folder(folder, address).catch((error: Error) => give_up(error.message));
const is_first = 'server' in claim;
const url = is_first ? url_of(claim.server) : claim.url;
const is_shared = new URL(url).hostname !== LOOPBACK;
if (is_host && !is_shared)
  give_up('Tavlon is open already, for this computer alone. Close it, then start it with --host again.');
// The desktop process runs the services itself, for this computer alone.
const arrival = !is_shared && has_screen ? find_electron() : undefined;
if (is_first) {
  console.log('Preparing the editor ...');
  await build_all();
}
const electron = await Promise.race([arrival, wait(PATIENCE, undefined, { ref: false })]);
if (electron) {
  if (is_first) await release_folder(claim);
  open_window(electron);
} else {
  if (is_first) start_services(claim.server, { folder, pages: ['build/page', 'build/dev', EARLIER_PAGE] });
  const place = is_shared
    ? 'Everybody in this network can open it.'
    : 'There is no desktop window here, so it runs in a browser.';
  console.log(`Tavlon is open at ${url}\n${place} ${is_first ? 'Ctrl+C ends it.' : 'It was running already.'}`);
  if (has_screen) open_browser(url);
  if (await arrival)
    console.log('Electron has arrived: once Tavlon has ended, the next start opens the desktop window.');
}
