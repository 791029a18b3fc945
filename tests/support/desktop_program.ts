import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { vi } from 'vitest';
import { start_test_services } from '../../services/testing.ts';
import { keep_notices } from './browser.ts';
import { WAIT_LIMIT } from './limits.ts';

const COMMAND = ['--import', 'tsx', '--import', './tools/shell/register.ts', 'build/main/main.cjs'];

type Options = {
  /** Files that lie in the program's folder from the start. */
  files?: Record<string, string>;
  /** Those of them that the program is started with. */
  open?: string[];
  is_offline?: boolean;
};

/** The page of the window, once the editor shows in it. */
async function connect_to_window(folder: string) {
  const port = await vi.waitFor(() => {
    // The file is there a moment before its content.
    const [written] = readFileSync(join(folder, 'profile/DevToolsActivePort'), 'utf8').split('\n');
    if (!written) throw new Error('The window has no port yet.');
    return written;
  });
  const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
  const [context] = browser.contexts();
  // The port is open a moment before the window.
  const page = context?.pages()[0] ?? (await context?.waitForEvent('page'));
  if (!page) throw new Error('There is no window.');
  page.setDefaultTimeout(WAIT_LIMIT);
  page.on('dialog', () => {}); // else this client answers the question whether to close
  await page.locator('#tavlon_main_container').waitFor({ state: 'attached' });
  await page.evaluate(keep_notices);
  return page;
}

/** Starts the desktop program with local services and a folder of its own. */
export async function start_desktop({ files = {}, open = [], is_offline = false }: Options = {}) {
  const services = await start_test_services();
  if (is_offline) services.set_fault('/tarsk/online/check', { drop: true });
  const folder = mkdtempSync(join(tmpdir(), 'desktop-'));
  const path_of = (name: string) => join(folder, name);
  for (const [name, text] of Object.entries(files)) writeFileSync(path_of(name), text);
  /** Where the user saves; nothing cancels the dialog. */
  const save_dialog: { file?: string } = { file: 'saved.tpx4' };
  const env = { ...process.env, SHELL_DATA: folder, SHELL_DEBUG_PORT: '0', TAVLON_SERVICES: services.url };
  const main = spawn(process.execPath, [...COMMAND, ...open.map(path_of)], {
    env,
    stdio: ['ignore', 'inherit', 'inherit', 'ipc'],
  });
  const exited = once(main, 'exit');
  const told: Record<string, unknown>[] = [];
  main.on('message', (message: Record<string, unknown>) => {
    told.push(message);
    const { file } = save_dialog;
    if (message.save_dialog) main.send(file ? { canceled: false, filePath: path_of(file) } : { canceled: true });
  });
  /** Ends the program at once, as a crash does. */
  const kill = () => void main.kill('SIGKILL');
  const end = async () => {
    kill();
    await exited;
    await services[Symbol.asyncDispose]();
    // Its browser takes a moment to end, too, and writes until then.
    await vi.waitFor(() => rmSync(folder, { recursive: true, force: true }));
  };
  const page = await connect_to_window(folder).catch(async (error) => {
    await end();
    throw error;
  });
  return {
    page,
    services,
    folder,
    save_dialog,
    read: (name: string) => readFileSync(path_of(name), 'utf8'),
    kill,
    /** What the program asked of the system: opened addresses and save dialogs. */
    told,
    exited,
    second_start: (...paths: string[]) => spawnSync(process.execPath, [...COMMAND, ...paths], { env }),
    [Symbol.asyncDispose]: end,
  };
}
