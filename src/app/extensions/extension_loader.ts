import type { BlockShowState } from '#document/project_document.ts';

export type ExtensionName = 'ai' | 'cloud' | 'hardware' | 'midi' | 'physics' | 'mobile_control';

type Extension = { start: () => Promise<unknown>; stop?: () => void };

const extensions = new Map<ExtensionName, Extension>();
const started = new Map<ExtensionName, Promise<unknown>>();

/** Tells how an optional package is loaded and started; nothing of it is fetched before. */
export function register_extension(name: ExtensionName, extension: Extension) {
  extensions.set(name, extension);
}

/** Starts a package once. After a failure the next call tries again. */
export async function init_extension_module(name: ExtensionName) {
  const running = started.get(name) ?? extensions.get(name)?.start();
  if (!running) return;
  started.set(name, running);
  try {
    await running;
  } catch (error) {
    if (started.get(name) === running) started.delete(name);
    throw error;
  }
}

const needed_by: [ExtensionName, (keyof BlockShowState)[]][] = [
  ['ai', ['block_ai_classification', 'block_ai_game', 'ai_lab', 'cognitive']],
  ['cloud', ['cloud_list', 'cloud_variable']],
  ['hardware', ['block_hardware_arduino', 'block_hardware_microbit', 'block_hardware_weeemake']],
  ['midi', ['midimusic']],
  ['physics', ['physics2', 'physics']],
  ['mobile_control', ['mobile_control']],
];

/** Starts the packages of the categories that are switched on, one after another. */
export async function init_extensions_for_toolbox(flags: Partial<BlockShowState>) {
  for (const [name, switches] of needed_by) if (switches.some((one) => flags[one])) await init_extension_module(name);
  if (flags.mobile_control) return;
  started.delete('mobile_control');
  extensions.get('mobile_control')?.stop?.();
}
