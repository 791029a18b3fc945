import { get_current_tpx_version } from '#document/project_info.ts';

/** What the user is told of a migration. */
export type MigrationNotice = 'broadcast_modified';

export type MigrationStep<T> = (document: T, notices: Set<MigrationNotice>) => void;

/** Goes from version to version. One without a version, or of a newer editor, stays as it is. */
export function run_steps<T extends { version?: number }>(
  document: T,
  steps: Record<number, MigrationStep<T> | undefined>,
  notices: Set<MigrationNotice>,
): T {
  while (Number(document.version) < get_current_tpx_version()) {
    const version = Number(document.version);
    const step = steps[version];
    if (!step) throw new Error(`There is no way from version ${version}.`);
    step(document, notices);
    document.version = version + 1;
  }
  return document;
}
