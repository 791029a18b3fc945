import { EventEmitter, once } from 'node:events';
import type { Page } from 'playwright-core';
import { app } from './app.ts';
import { BRIDGE, install, pages, run_preload } from './bridge.ts';
import { from_page, raw_arrivals, raw_headers, session, to_page } from './network.ts';
import { chrome, emit_refusable, windows } from './shared.ts';

class WebContents extends EventEmitter {
  renderer = new EventEmitter();
  open_handler: (details: { url: string }) => { action: 'allow' | 'deny' } = () => ({ action: 'allow' });
  session = session.defaultSession;
  /** The frame that all messages come from: only the window's own page has the bridge. */
  mainFrame = { parent: null, url: '' };
  setWindowOpenHandler(handler: typeof this.open_handler) {
    this.open_handler = handler;
  }
  send = (channel: string, ...args: unknown[]) => void this.renderer.emit(channel, {}, ...structuredClone(args));
  executeJavaScript: (code: string) => Promise<unknown> = async () => {};
}

type Options = { width?: number; height?: number; webPreferences?: { preload?: string } };
type Bounds = { width?: number; height?: number; windowState?: 'normal' | 'minimized' | 'maximized' };

export class BrowserWindow extends EventEmitter {
  static getAllWindows = () => [...windows];
  webContents = new WebContents();
  private page: Promise<Page>;
  private leaving = false;
  constructor(options: Options = {}) {
    super();
    windows.add(this);
    this.page = this.open(options);
  }
  private async open({ width = 800, height = 600, webPreferences: { preload } = {} }: Options) {
    const page = (windows.size === 1 && chrome.context.pages()[0]) || (await chrome.context.newPage());
    const id = String(windows.size);
    pages.set(id, page);
    this.webContents.executeJavaScript = (code) => page.evaluate(code);
    await this.bounds({ width, height }, page);
    const objects = preload ? run_preload(preload, this.webContents) : {};
    await page.addInitScript('globalThis.__name ??= (f) => f'); // tsx wraps functions in calls of __name
    await page.addInitScript(install, { bridge: BRIDGE, page: id, objects });
    const network = await chrome.context.newCDPSession(page);
    network.on('Network.responseReceivedExtraInfo', ({ requestId, headers }) => {
      raw_headers.set(requestId, headers);
      raw_arrivals.emit(requestId);
    });
    await network.send('Network.enable');
    // A page that is loaded again also asks before it unloads, but its window is not closing.
    network.on('Page.frameRequestedNavigation', ({ reason }) => (this.leaving ||= reason === 'reload'));
    network.on('Page.frameStartedNavigating', ({ navigationType }) => (this.leaving ||= navigationType === 'reload'));
    network.on('Page.frameNavigated', ({ frame }) => {
      if (frame.parentId) return;
      this.leaving = false;
      this.webContents.emit('did-start-navigation', { isMainFrame: true, isSameDocument: false });
      if (preload) run_preload(preload, this.webContents);
      this.webContents.mainFrame.url = from_page(frame.url);
      this.webContents.emit('did-navigate');
    });
    page.on('load', () => this.webContents.emit('did-finish-load'));
    const opened: string[] = [];
    network.on('Page.windowOpen', (event) => void opened.push(from_page(event.url)));
    await network.send('Page.enable');
    page.on('popup', async (popup) => {
      const url = opened.shift() ?? popup.url();
      if (this.webContents.open_handler({ url }).action === 'deny') await popup.close();
    });
    page.on('download', (download) => void download.path());
    page.on('dialog', async (dialog) => {
      if (dialog.type() !== 'beforeunload') return;
      const refused = !this.leaving && emit_refusable(this, 'close');
      await (refused ? dialog.dismiss() : dialog.accept());
      if (refused) this.emit('refused');
    });
    page.on('close', () => {
      windows.delete(this);
      this.emit('closed');
      if (!windows.size) app.emit('window-all-closed');
    });
    return page;
  }
  private async bounds(bounds: Bounds, page?: Page) {
    const session = await chrome.context.newCDPSession(page ?? (await this.page));
    const { windowId } = await session.send('Browser.getWindowForTarget');
    await session.send('Browser.setWindowBounds', { windowId, bounds });
    await session.detach();
  }
  async loadURL(url: string) {
    const page = await this.page;
    this.leaving = true;
    await page.goto(to_page(url));
    const session = await chrome.context.newCDPSession(page);
    await session.send('Runtime.evaluate', { expression: '0', userGesture: true }); // else a close asks nobody
    await session.detach();
  }
  /** Resolves to whether the window closed. */
  async close() {
    const page = await this.page;
    const outcome = Promise.race([once(this, 'closed').then(() => true), once(this, 'refused').then(() => false)]);
    await page.close({ runBeforeUnload: true });
    return outcome;
  }
  destroy = async () => (await this.page).close();
  focus = async () => (await this.page).bringToFront();
  isMinimized = () => false;
  restore = () => this.bounds({ windowState: 'normal' });
  minimize = () => this.bounds({ windowState: 'minimized' });
  maximize = () => this.bounds({ windowState: 'maximized' });
  show() {}
  setMenu() {}
}
