import { get_current_tpx_version } from '#document/project_info.ts';
import type { StoredTpx } from '../load/check_tpx.ts';

/** Brings a document of an older version up to date, one version at a time. */
export function migrate_tpx(tpx: StoredTpx): StoredTpx {
  if (tpx.version === undefined || tpx.version >= get_current_tpx_version()) return tpx;
  throw new Error(`There is no way from version ${tpx.version}.`);
}
