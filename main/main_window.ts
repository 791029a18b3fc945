import { join } from 'node:path';
import { app, BrowserWindow, dialog, screen } from 'electron';
import type { PageMessages } from './desktop_api.ts';
import { init_ipc_main_listener } from './ipc_main_listener.ts';
import { in_own_language, type Text } from './own_language.ts';
import { EDITOR } from './urls.ts';
import { guard_main_window } from './window_guards.ts';

const CRASHED: Text = {
  en: 'The editor had to stop. All that you have saved is still there.',
  zh: '编辑器意外停止。已保存的内容都还在。',
  'zh-TW': '編輯器意外停止。已保存的內容都還在。',
  fr: 'L’éditeur s’est arrêté. Tout ce que vous avez enregistré est toujours là.',
};
const OPEN_AGAIN: Text = { en: 'Open Again', zh: '重新打开', 'zh-TW': '重新打開', fr: 'Rouvrir' };
const HANGS: Text = {
  en: 'The editor does not answer. If you close it now, what you have not saved is lost.',
  zh: '编辑器没有响应。如果现在关闭，未保存的内容会丢失。',
  'zh-TW': '編輯器沒有響應。如果現在關閉，未保存的內容會丟失。',
  fr: 'L’éditeur ne répond pas. Si vous le fermez maintenant, ce qui n’est pas enregistré sera perdu.',
};
const WAIT: Text = { en: 'Wait', zh: '等待', 'zh-TW': '等待', fr: 'Attendre' };
const CLOSE: Text = { en: 'Close', zh: '关闭', 'zh-TW': '關閉', fr: 'Fermer' };

/** In ms. A page that says nothing for so long may be busy forever. */
const PATIENCE = 5000;

let main_window: BrowserWindow | undefined;
let is_page_loaded = false;
/** Files to open, kept until the page can be told of them. */
const startup_file_paths: string[] = [];

/** False once the page has something to lose: then it is asked before the window closes. */
let close_allowed = true;
/** The user wants to end the program, not only to close the window. */
let is_quitting = false;

function tell_page<C extends keyof PageMessages>(channel: C, ...payload: PageMessages[C]) {
  main_window?.webContents.send(channel, ...payload);
}

/** On a Mac the program outlives its window. */
const outlives_window = () => process.platform === 'darwin' && !is_quitting;

/** Without asking the page, which cannot answer. */
function close_at_once(window: BrowserWindow) {
  const ends_program = !outlives_window();
  window.destroy();
  if (ends_program) app.quit();
}

/** Lets the user close a page that hangs. The question goes as soon as the page answers. */
async function offer_to_close(window: BrowserWindow) {
  const answer = new AbortController();
  // It rejects when the page is gone, which holds no window open.
  const ping = window.webContents.executeJavaScript('0').catch(() => {});
  await Promise.race([ping.then(() => answer.abort()), new Promise((done) => setTimeout(done, PATIENCE))]);
  if (answer.signal.aborted || main_window !== window) return;
  const buttons = [WAIT, CLOSE].map(in_own_language);
  const { signal } = answer;
  const { response } = await dialog.showMessageBox(window, {
    message: in_own_language(HANGS),
    buttons,
    cancelId: 0,
    signal,
  });
  if (response === 1 && main_window === window) close_at_once(window);
}

/** However often the user clicks. */
let offer: Promise<void> | undefined;

function ask_page_to_close() {
  tell_page('close-window', { platform: process.platform });
  if (!main_window || offer) return;
  offer = offer_to_close(main_window).finally(() => {
    offer = undefined;
  });
}

function forget_page() {
  is_page_loaded = false;
  close_allowed = true;
}

/** A page that has crashed can neither lose anything more nor answer. It may crash each time, so the user has a way out. */
async function replace_page(window: BrowserWindow) {
  forget_page();
  const message = in_own_language(CRASHED);
  const buttons = [OPEN_AGAIN, CLOSE].map(in_own_language);
  const { response } = await dialog.showMessageBox(window, { type: 'error', message, buttons, cancelId: 0 });
  if (main_window !== window) return;
  if (response === 1) close_at_once(window);
  else window.webContents.reload();
}

/** Opens a project or package in the page, or as soon as there is one. */
export function open_file(path: string) {
  if (is_page_loaded) tell_page('open-file', path, false);
  else startup_file_paths.push(path);
}

export function show_main_window() {
  if (main_window?.isMinimized()) main_window.restore();
  main_window?.show();
  main_window?.focus();
}

function create_main_window() {
  const { width, height } = screen.getPrimaryDisplay().workAreaSize;
  const window = new BrowserWindow({
    width: Math.min(width, 1280),
    height: Math.min(height, 800),
    minWidth: 1172,
    minHeight: 600,
    show: false,
    title: '塔芙隆4.0',
    backgroundColor: '#f8f8f8',
    icon: join(import.meta.dirname, '../../main/icons/logo.png'),
    webPreferences: { preload: join(import.meta.dirname, 'preload.cjs'), contextIsolation: true, sandbox: true },
  });
  main_window = window;
  init_ipc_main_listener(window, {
    veto_closing: () => {
      close_allowed = false;
    },
    quit() {
      close_allowed = true;
      if (outlives_window()) window.destroy();
      else app.quit();
    },
  });
  guard_main_window(window);

  const { webContents } = window;
  webContents.once('did-navigate', () => window.show());
  webContents.on('did-start-navigation', ({ isMainFrame, isSameDocument }) => {
    if (isMainFrame && !isSameDocument) forget_page();
  });
  webContents.on('render-process-gone', () => void replace_page(window));
  webContents.on('did-finish-load', () => {
    is_page_loaded = true;
    for (const path of startup_file_paths.splice(0)) tell_page('open-file', path, true);
  });
  webContents.on('before-input-event', (_event, { type, key, shift, control, meta }) => {
    if (type === 'keyDown' && shift && (control || meta) && key.toLowerCase() === 'i') webContents.openDevTools();
  });
  window.on('close', (event) => {
    if (close_allowed) return;
    event.preventDefault();
    is_quitting = false;
    ask_page_to_close();
  });
  window.on('closed', () => {
    main_window = undefined;
    forget_page();
  });
  // It rejects when the page crashes meanwhile, which is told above.
  window.loadURL(`${EDITOR}index.html`).catch(console.error);
}

export function ensure_main_window() {
  if (!main_window) create_main_window();
}

/** Quitting by menu, dock or keyboard asks like closing the window does. */
export function ask_before_quit(event: { preventDefault(): void }) {
  if (close_allowed) return;
  event.preventDefault();
  is_quitting = true;
  ask_page_to_close();
}
