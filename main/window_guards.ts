import { type BrowserWindow, shell, type WebContents } from 'electron';
import { EDITOR, open_url_filter } from './urls.ts';

export const has_scheme = (url: string, schemes: string[]) =>
  URL.canParse(url) && schemes.includes(new URL(url).protocol);

export const is_web_url = (url: string) => has_scheme(url, ['http:', 'https:']);

const is_editor_url = (url = '') => url.startsWith(EDITOR);

function limit_navigation(contents: WebContents, is_allowed: (url: string) => boolean) {
  contents.on('will-navigate', (event) => is_allowed(event.url) || event.preventDefault());
  contents.on('will-redirect', (event) => !event.isMainFrame || is_allowed(event.url) || event.preventDefault());
}

/** Help pages open in the system's browser; any other web page in a plain window, without the bridge. */
function set_window_open(contents: WebContents) {
  contents.setWindowOpenHandler(({ url }) => {
    if (open_url_filter.includes(url)) {
      void shell.openExternal(url);
      return { action: 'deny' };
    }
    if (!is_web_url(url) && url !== 'about:blank') return { action: 'deny' };
    const webPreferences = { contextIsolation: true, nodeIntegration: false, sandbox: true, preload: undefined };
    return { action: 'allow', overrideBrowserWindowOptions: { webPreferences } };
  });
  contents.on('did-create-window', ({ webContents: child }) => {
    limit_navigation(child, is_web_url);
    set_window_open(child);
  });
}

/** Electron grants camera, microphone and the rest to whoever asks, unless it is told otherwise. */
function limit_permissions(editor: WebContents) {
  const is_editor = (contents: WebContents | null, url?: string) => contents === editor && is_editor_url(url);
  editor.session.setPermissionRequestHandler((contents, permission, grant, { requestingUrl }) =>
    grant(permission !== 'openExternal' && is_editor(contents, requestingUrl)),
  );
  editor.session.setPermissionCheckHandler((contents, _permission, _origin, { requestingUrl }) =>
    is_editor(contents, requestingUrl),
  );
}

/** Keeps the editor in its window, and every other page away from the bridge, the devices and other programs. */
export function guard_main_window({ webContents }: BrowserWindow) {
  // The bridge script runs in whatever page the window shows, so that is never another one.
  limit_navigation(webContents, is_editor_url);
  set_window_open(webContents);
  limit_permissions(webContents);
}
