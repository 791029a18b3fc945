import { existsSync } from 'node:fs';
import { extname } from 'node:path';
import { type BrowserWindow, dialog, type IpcMainEvent, type IpcMainInvokeEvent, ipcMain, shell } from 'electron';
import { EDITOR } from './addresses.ts';
import { get_lvmi_token } from './deep_link.ts';
import type { MainMessages, MainRequests } from './desktop_api.ts';
import { write_safely } from './write_safely.ts';

type Quitting = { veto_closing: () => void; quit: () => void };

const has_scheme = (address: string, schemes: string[]) =>
  URL.canParse(address) && schemes.includes(new URL(address).protocol);

/** Some systems leave it to the program to add the ending; a file that it would replace then is asked about, too. */
async function choose_file(window: BrowserWindow, name: string, ending: string) {
  const ask = async (defaultPath: string) => {
    const filters = [{ name: ending, extensions: [ending] }];
    const { canceled, filePath } = await dialog.showSaveDialog(window, { defaultPath, filters });
    return canceled ? undefined : filePath;
  };
  const with_ending = (path: string) => (extname(path) === `.${ending}` ? path : `${path}.${ending}`);
  const chosen = await ask(name.replace(/[/\\:*?"<>|]/g, ''));
  if (!chosen) return undefined;
  const path = with_ending(chosen);
  if (path === chosen || !existsSync(path)) return path;
  const confirmed = await ask(path);
  return confirmed && with_ending(confirmed);
}

/** Answers the editor's page in this window, and nobody else. */
export function init_ipc_main_listener(window: BrowserWindow, { veto_closing, quit }: Quitting) {
  const is_editor = ({ sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent) =>
    sender === window.webContents && senderFrame?.parent === null && senderFrame.url.startsWith(EDITOR);

  function on<C extends keyof MainMessages>(channel: C, listener: (...payload: MainMessages[C]) => void) {
    ipcMain.removeAllListeners(channel);
    ipcMain.on(channel, (event, ...payload) => is_editor(event) && listener(...(payload as MainMessages[C])));
  }
  function handle<C extends keyof MainRequests>(
    channel: C,
    answer: (...ask: MainRequests[C]['ask']) => Promise<MainRequests[C]['answer']>,
  ) {
    ipcMain.removeHandler(channel);
    ipcMain.handle(channel, (event, ...ask) => {
      if (!is_editor(event)) throw new Error('Only the editor may ask this.');
      return answer(...(ask as MainRequests[C]['ask']));
    });
  }

  on('change-will-quit', veto_closing);
  on('app-quit', quit);
  on('open-url', (address) => {
    if (has_scheme(address, ['http:', 'https:', 'mailto:'])) void shell.openExternal(address);
  });
  on('download-url', (address) => {
    if (has_scheme(address, ['http:', 'https:'])) window.webContents.downloadURL(address);
  });
  handle('download', async ({ name, content }) => {
    const ending = 'project_name' in JSON.parse(content) ? 'tpx4' : 'tpxp4';
    const file_path = await choose_file(window, name, ending);
    if (file_path) write_safely(file_path, content);
    return { canceled: !file_path, filePath: file_path };
  });
  // The server that phones connect to is not part of the program yet.
  handle('init_server_socket', async () => ({ is_success: false }));
  handle('get_lvmi_token', async () => get_lvmi_token());
}
