import { spawn, spawnSync } from 'node:child_process';
import { createRequire } from 'node:module';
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

console.log('Preparing the editor ...');
await build_all();
const services = await start_services();
const electron = has_screen && find_electron();
if (electron) {
  // Chromium refuses to shut itself in when it runs as root.
  const args = process.getuid?.() === 0 ? ['--no-sandbox'] : [];
  const env = { ...process.env, TAVLON_SERVICES: services.url };
  const window = spawn(electron, [...args, 'build/main/main.cjs', ...process.argv.slice(2)], { env, stdio: 'inherit' });
  window.on('close', (code) => process.exit(code ?? 0));
} else {
  console.log(
    `Tavlon is open at ${services.url}\nThere is no desktop window here, so it runs in a browser. Ctrl+C ends it.`,
  );
  if (has_screen) open_browser(services.url);
}
