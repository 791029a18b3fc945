import { create_pause, type Pause } from '#app/utils/create_pause.ts';
import { get_current_tpx_version } from '#document/project_info.ts';

/** What the user is told of a migration. */
export type MigrationNotice = 'broadcast_modified';

/** One that goes through many scripts awaits the pause between them. */
export type MigrationStep<T> = (document: T, notices: Set<MigrationNotice>, pause: Pause) => unknown;

/**
 * Goes from version to version, with a pause after each: some take long with thousands of blocks. One without a version,
 * or of a newer editor, stays as it is.
 */
export async function run_steps<T extends { version?: number }>(
  document: T,
  steps: Record<number, MigrationStep<T> | undefined>,
  notices: Set<MigrationNotice>,
  pause: Pause = create_pause(),
) {
  while (Number(document.version) < get_current_tpx_version()) {
    const version = Number(document.version);
    const step = steps[version];
    if (!step) throw new Error(`There is no way from version ${version}.`);
    await step(document, notices, pause);
    document.version = version + 1;
    await pause();
  }
}
