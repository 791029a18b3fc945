import { randomUUID } from 'node:crypto';
import { EventEmitter } from 'node:events';
import { readFileSync } from 'node:fs';
import type { Page } from 'playwright-core';

import { HOST } from './shared.ts';

/** Only the page of a window with a bridge script learns this address. */
export const BRIDGE = `https://${randomUUID()}${HOST}/`;

type Callable = (...args: unknown[]) => unknown;

declare global {
  interface Window {
    /** Calls a function that the page has passed to a shown one. */
    __shell(number: number, args: unknown[]): void;
  }
}

class IpcMain extends EventEmitter {
  handlers = new Map<string, Callable>();
  handle = (channel: string, handler: Callable) => void this.handlers.set(channel, handler);
  removeHandler = (channel: string) => void this.handlers.delete(channel);
}
export const ipcMain = new IpcMain();

/** Functions that a bridge script shows to its page, called by the page with a synchronous request. */
const shown: Callable[] = [];
const waiting = new Map<string, Promise<unknown>>();
export async function answer_page(path: string, body = '[]') {
  const [number = '', page = ''] = path.split('/');
  const headers = { 'access-control-allow-origin': '*', 'content-type': 'application/json' };
  try {
    const wait = waiting.get(number);
    waiting.delete(number);
    const args = JSON.parse(body, (_key, v) =>
      v?.$fn ? (...a: unknown[]) => void pages.get(page)?.evaluate(([n, x]) => window.__shell(n, x), [v.$fn, a]) : v,
    );
    const value = wait ? await wait : shown[Number(number)]?.(...args);
    if (!(value instanceof Promise)) return new Response(JSON.stringify({ value }), { headers });
    const ticket = `w${shown.length}-${Math.random()}`;
    value.catch(() => {});
    waiting.set(ticket, value);
    return new Response(JSON.stringify({ wait: ticket }), { headers });
  } catch (error) {
    return new Response(JSON.stringify({ error: String((error as Error).message) }), { headers });
  }
}
export const pages = new Map<string, Page>();

/** Runs in the page before its own scripts: builds the shown objects. */
export function install(setup: { bridge: string; page: string; objects: Record<string, unknown> }) {
  if (window !== window.top) return;
  const callbacks: ((...args: unknown[]) => void)[] = [() => {}];
  const pack = (args: unknown[]) =>
    JSON.stringify(args, (_key, v) => (typeof v === 'function' ? { $fn: callbacks.push(v) - 1 } : v));
  const call = (id: string | number, args: unknown[]): unknown => {
    const request = new XMLHttpRequest();
    request.open('POST', `${setup.bridge}${id}/${setup.page}`, false);
    request.send(pack(args));
    const { error, wait, value } = JSON.parse(request.responseText);
    if (error) throw new Error(error);
    if (!wait) return value;
    return fetch(`${setup.bridge}${wait}`).then(async (response) => {
      const late = await response.json();
      if (late.error) throw new Error(late.error);
      return late.value;
    });
  };
  const show = (v: unknown): unknown => {
    if (!v || typeof v !== 'object' || Array.isArray(v)) return v;
    if ('$shown' in v) return (...args: unknown[]) => call(Number(v.$shown), args);
    return Object.fromEntries(Object.entries(v).map(([k, x]) => [k, show(x)]));
  };
  for (const [name, object] of Object.entries(setup.objects)) Object.assign(window, { [name]: show(object) });
  window.__shell = (n, args) => callbacks[n]?.(...args);
  window.addEventListener('beforeunload', (event) => event.preventDefault());
}

/** Runs a bridge script here, in Node, and tells which objects the page is to get. Each run replaces the one before. */
export function run_preload(path: string, web_contents: { renderer: EventEmitter; mainFrame: object }) {
  shown.length = 0;
  web_contents.renderer.removeAllListeners();
  const objects: Record<string, unknown> = {};
  const show = (v: unknown): unknown => {
    if (typeof v === 'function') return { $shown: shown.push(v as Callable) - 1 };
    if (!v || typeof v !== 'object' || Array.isArray(v)) return v;
    return Object.fromEntries(Object.entries(v).map(([k, x]) => [k, show(x)]));
  };
  const event = { sender: web_contents, senderFrame: web_contents.mainFrame };
  const ipcRenderer = Object.assign(web_contents.renderer, {
    invoke: async (channel: string, ...args: unknown[]) => {
      const handler = ipcMain.handlers.get(channel);
      if (!handler) throw new Error(`No handler registered for '${channel}'`);
      return structuredClone(await handler(event, ...structuredClone(args)));
    },
    send: (channel: string, ...args: unknown[]) => void ipcMain.emit(channel, event, ...structuredClone(args)),
    sendSync(channel: string, ...args: unknown[]) {
      const asking: typeof event & { returnValue?: unknown } = { ...event };
      ipcMain.emit(channel, asking, ...structuredClone(args));
      return structuredClone(asking.returnValue);
    },
  });
  const contextBridge = {
    exposeInMainWorld: (name: string, api: unknown) => void Object.assign(objects, { [name]: show(api) }),
  };
  const webUtils = { getPathForFile: () => '' }; // the page's files cannot be asked for their paths here
  function sandboxed_require(name: string) {
    if (name !== 'electron') throw new Error(`A sandboxed bridge script cannot load ${name}.`);
    return { contextBridge, ipcRenderer, webUtils };
  }
  new Function('require', readFileSync(path, 'utf8'))(sandboxed_require);
  return objects;
}
