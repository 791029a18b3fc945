import { get_client_config } from '#app/config/client_config.ts';
import { is_record } from '#coll';
import { LoadErrorCode } from '#document/load_error_code.ts';
import type { ProjectDocument, TheatreRecord } from '#document/project_document.ts';
import { LoadError } from './load_error.ts';

/** A project as files hold it: of any version, and perhaps damaged. */
export type StoredTpx = Partial<Omit<ProjectDocument, 'theatre'>> & {
  theatre: Partial<TheatreRecord>;
  /** The work that this one was made from, where `velmora_value` may name the work itself. */
  parent_id?: string;
};

/** Projects of the maker's editor for younger children. */
const QUIB_TYPES = [3, 5];
const NEWEST_REFUSED_VERSION = 10;

/** Whether there is a project at all; it may still be one that this editor does not open. */
export const is_tpx = (json: unknown): json is StoredTpx =>
  is_record(json) && is_record((json as Partial<StoredTpx>).theatre);

/** Gives the document when this editor can open it, perhaps after bringing it up to date. */
export function check_tpx(tpx_json: unknown): StoredTpx {
  if (!is_tpx(tpx_json)) throw new LoadError(LoadErrorCode.LOAD_LOCAL_PROJECT_ERROR);
  const { type, version } = tpx_json;
  if (type && QUIB_TYPES.includes(type)) throw new LoadError(LoadErrorCode.QUIB_FILE_ERROR);
  if (type && type !== get_client_config().type) throw new LoadError(LoadErrorCode.TPX_TYPE_ERROR);
  if (version !== undefined && Number(version) <= NEWEST_REFUSED_VERSION) {
    throw new LoadError(LoadErrorCode.TPX_VERSION_TOO_LOW);
  }
  return tpx_json;
}
