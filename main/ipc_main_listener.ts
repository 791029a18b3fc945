import { existsSync } from 'node:fs';
import { extname } from 'node:path';
import { type BrowserWindow, dialog, type IpcMainEvent, type IpcMainInvokeEvent, ipcMain, shell } from 'electron';
import { DESKTOP_PORT } from '#phone_protocol';
import { create_controller_server } from '../services/phone_controller/controller_server.ts';
import { DESKTOP_ORIGINS } from '../services/server.ts';
import { forget_lvmi_token, get_lvmi_token } from './deep_link.ts';
import type { FileAnswer, FsHelper, MainMessages, MainRequests } from './desktop_api.ts';
import { create_fs_helper } from './fs_helper.ts';
import { PAGE_FOLDER } from './local_files.ts';
import { EDITOR } from './urls.ts';
import { has_scheme, is_web_url } from './window_guards.ts';

const EDITOR_ONLY = 'Only the editor may ask this.';

const controller_server = create_controller_server({
  port: DESKTOP_PORT,
  pages: [PAGE_FOLDER],
  editor_origins: DESKTOP_ORIGINS,
});

type Quitting = { veto_closing: () => void; quit: () => void };

/** Some systems leave it to the program to add the ending; a file that it would replace then is asked about, too. */
async function choose_file(window: BrowserWindow, name: string, ending: string) {
  const ask = async (defaultPath: string) => {
    const filters = [{ name: ending, extensions: [ending] }];
    const { canceled, filePath } = await dialog.showSaveDialog(window, { defaultPath, filters });
    return canceled ? undefined : filePath;
  };
  const with_ending = (path: string) => (extname(path).toLowerCase() === `.${ending}` ? path : `${path}.${ending}`);
  const chosen = await ask(name.replace(/[/\\:*?"<>|]/g, ''));
  if (!chosen) return undefined;
  const path = with_ending(chosen);
  if (path === chosen || !existsSync(path)) return path;
  const confirmed = await ask(path);
  return confirmed && with_ending(confirmed);
}

function call_file_method(files: FsHelper, method: string, args: unknown[]): FileAnswer {
  try {
    if (!Object.hasOwn(files, method) || args.some((arg) => typeof arg !== 'string')) throw new Error('Bad file call.');
    return { value: (files[method as keyof FsHelper] as (...args: unknown[]) => unknown)(...args) };
  } catch (error) {
    return { error: (error as Error).message };
  }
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
      if (!is_editor(event)) throw new Error(EDITOR_ONLY);
      return answer(...(ask as MainRequests[C]['ask']));
    });
  }

  const files = create_fs_helper();
  // A page that has been loaded again shows another project.
  window.webContents.on('did-navigate', files.clear_path);
  ipcMain.removeAllListeners('file');
  ipcMain.on('file', (event, method, ...args) => {
    event.returnValue = is_editor(event) ? call_file_method(files, method, args) : { error: EDITOR_ONLY };
  });

  on('change-will-quit', veto_closing);
  on('app-quit', quit);
  on('open-url', (url) => {
    if (has_scheme(url, ['http:', 'https:', 'mailto:'])) void shell.openExternal(url);
  });
  on('download-url', (url) => {
    if (is_web_url(url)) window.webContents.downloadURL(url);
  });
  handle('download', async ({ name, content }) => {
    const ending = 'project_name' in JSON.parse(content) ? 'tpx4' : 'tpxp4';
    const file_path = await choose_file(window, name, ending);
    if (file_path) files.write_file(file_path, content);
    return { canceled: !file_path, filePath: file_path };
  });
  handle('init_server_socket', controller_server.init_mobile_server_socket);
  on('forget_lvmi_token', forget_lvmi_token);
  handle('get_lvmi_token', async () => get_lvmi_token());
}
