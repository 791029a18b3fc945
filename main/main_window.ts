import { join } from 'node:path';
import { app, BrowserWindow } from 'electron';
import type { PageMessages } from './desktop_api.ts';
import { init_ipc_main_listener } from './ipc_main_listener.ts';
import { EDITOR } from './urls.ts';
import { guard_main_window } from './window_guards.ts';

let main_window: BrowserWindow | undefined;
let is_page_loaded = false;
/** A file to open, kept until the page can be told of it. */
let startup_file_path = '';

/** False once the page has something to lose: then it is asked before the window closes. */
let close_allowed = true;
/** The user wants to end the program, not only to close the window. */
let is_quitting = false;

function tell_page<C extends keyof PageMessages>(channel: C, ...payload: PageMessages[C]) {
  main_window?.webContents.send(channel, ...payload);
}

const ask_page_to_close = () => tell_page('close-window', { platform: process.platform });

function forget_page() {
  is_page_loaded = false;
  close_allowed = true;
}

/** Opens a project or package in the page, or as soon as there is one. */
export function open_file(path: string) {
  if (is_page_loaded) tell_page('open-file', path, false);
  else startup_file_path = path;
}

export function show_main_window() {
  if (main_window?.isMinimized()) main_window.restore();
  main_window?.show();
  main_window?.focus();
}

function create_main_window() {
  const window = new BrowserWindow({
    width: 1280,
    height: 800,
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
      if (process.platform === 'darwin' && !is_quitting) window.destroy();
      else app.quit();
    },
  });
  guard_main_window(window);

  const { webContents } = window;
  webContents.once('did-navigate', () => window.show());
  webContents.on('did-start-navigation', ({ isMainFrame, isSameDocument }) => {
    if (isMainFrame && !isSameDocument) forget_page();
  });
  // A page that has crashed can neither lose anything more nor answer.
  webContents.on('render-process-gone', forget_page);
  webContents.on('did-finish-load', () => {
    is_page_loaded = true;
    if (startup_file_path) tell_page('open-file', startup_file_path, true);
    startup_file_path = '';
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
  void window.loadURL(`${EDITOR}index.html`);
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
