import { create_pause } from '#app/utils/create_pause.ts';
import { only_records } from '#coll';
import { LoadErrorCode } from '#document/load_error_code.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { migrate_tpx } from '../migration/migrate_tpx.ts';
import type { OldTpx } from '../migration/old_tpx.ts';
import type { MigrationNotice } from '../migration/run_steps.ts';
import type { StoredTpx } from './check_tpx.ts';
import { rewrite_legacy_cdn_hosts } from './legacy_hosts.ts';
import { link_calls } from './link_calls.ts';
import { LoadError } from './load_error.ts';
import { normalise_tpx } from './normalise_tpx.ts';

/** What the user is told of a project that has opened: the last words of message ids. */
export type OpenNotice = MigrationNotice | 'filtered_block' | 'updated_block';

/** Documents and packages before version 19 have blocks of the editor before this one. */
export const is_of_earlier_editor = (version: unknown) => Number(version) < 19;

type Prepared = { tpx: ProjectDocument; notices: OpenNotice[] };

/** Brings a checked document into the form that the editor works with. */
export async function prepare_tpx(
  stored: StoredTpx & { hardware?: { hardware_devices?: object } },
  pause = create_pause(),
): Promise<Prepared> {
  const { version, hardware } = stored;
  const notices = new Set<MigrationNotice>();
  if (stored.variables) stored.variables = only_records(stored.variables);
  try {
    await migrate_tpx(stored as unknown as OldTpx, notices, pause);
  } catch (error) {
    // The user has given the load up in a pause.
    throw error instanceof LoadError ? error : new LoadError(LoadErrorCode.UNKNOWN_MIGRATE_ERROR, error);
  }
  return {
    tpx: link_calls(rewrite_legacy_cdn_hosts(normalise_tpx(stored))),
    notices: [
      ...(Object.keys(hardware?.hardware_devices ?? {}).length > 0 ? ['filtered_block' as const] : []),
      ...notices,
      ...(is_of_earlier_editor(version) ? ['updated_block' as const] : []),
    ],
  };
}
