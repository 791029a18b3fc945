import { init_extension_module } from '#document/extensions/extension_loader.ts';

/** Starts a project that has cloud variables. */
export async function start_cloud_variables() {
  await init_extension_module('cloud');
  (await import('./run/cloud_run.ts')).start_with_cloud_values();
}
