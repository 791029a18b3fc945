import { unless_aborted } from '#app/utils/unless_aborted.ts';
import { init_extension_module } from '#document/extensions/extension_loader.ts';
import { open_project_signal } from '#document/project_info.ts';
import { start_work } from '#runtime/control/run_control.ts';

/** Milliseconds after which a slow line is no reason to go on waiting. */
const LOAD_TIME = 10_000;

async function load_cloud_start() {
  await init_extension_module('cloud');
  return (await import('./run/cloud_run.ts')).start_with_cloud_values;
}

/** Starts a project that has cloud variables. When their package cannot be loaded, the rest of the program runs. */
export async function start_cloud_variables() {
  const project = open_project_signal();
  const start = await unless_aborted(AbortSignal.timeout(LOAD_TIME), load_cloud_start()).catch((error) => {
    console.error(error);
    return start_work;
  });
  if (!project.aborted) start();
}
