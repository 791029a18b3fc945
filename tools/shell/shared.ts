import type { EventEmitter } from 'node:events';
import type { BrowserContext, CDPSession } from 'playwright-core';

/** Custom schemes and the bridge are served under this domain. */
export const HOST = '.scheme.localhost';

/** Filled when the app is ready. */
export const chrome = {} as { context: BrowserContext; cdp: CDPSession };

export const windows = new Set<{ close(): Promise<boolean> }>();

/** Emits an event that listeners may refuse; tells whether one did. */
export function emit_refusable(emitter: EventEmitter, name: string, ...args: unknown[]) {
  let refused = false;
  const preventDefault = () => {
    refused = true;
  };
  emitter.emit(name, { preventDefault }, ...args);
  return refused;
}
