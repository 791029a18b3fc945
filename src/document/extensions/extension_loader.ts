import { create_registry } from '#app/registry.ts';
import type { BlockShowState, ToolboxSwitch } from '../project_document.ts';

type Extension = {
  /** It starts when one of these categories is switched on. */
  switches: ToolboxSwitch[];
  /** Loads and starts the package; nothing of it is fetched before. */
  start(): Promise<unknown>;
  /** With it, the package stops when its last category is switched off, and starts again with the next. */
  stop?(): void;
};

/** The optional packages, by name. */
export const extensions = create_registry<Extension>('extension');

const started = new Map<string, Promise<unknown>>();

/** Starts a package once. After a failure the next call retries. */
export async function init_extension_module(name: string) {
  const running = started.get(name) ?? extensions.get(name).start();
  started.set(name, running);
  try {
    await running;
  } catch (error) {
    if (started.get(name) === running) started.delete(name);
    throw error;
  }
}

/** Starts the packages of the categories that are switched on, one after another. Rejects when one has failed. */
export async function init_extensions_for_toolbox(flags: Partial<BlockShowState>) {
  const failures: unknown[] = [];
  for (const [name, { switches, stop }] of extensions.entries) {
    if (switches.some((one) => flags[one])) await init_extension_module(name).catch((error) => failures.push(error));
    else if (stop && started.delete(name)) stop();
  }
  if (failures.length > 0) throw failures[0];
}

/** Whether the category of that switch needs a package that has not been started. */
export const lacks_package = (name: string) =>
  [...extensions.entries].some(([id, { switches }]) => !started.has(id) && switches.some((one) => one === name));
