import { get_client_config } from '#app/config/client_config.ts';
import { LoadErrorCode } from '#document/load_error_code.ts';
import type { ProjectDocument, TheatreRecord } from '#document/project_document.ts';
import { LoadError } from './load_error.ts';

/** A project as files hold it: of any version, and perhaps damaged. */
export type StoredTpx = Partial<Omit<ProjectDocument, 'theatre'>> & { theatre: Partial<TheatreRecord> };

/** Projects of the maker's editor for younger children. */
const QUIB_TYPES = [3, 5];
const NEWEST_REFUSED_VERSION = 10;

const is_record = (value: unknown) => typeof value === 'object' && value !== null && !Array.isArray(value);

/** Gives the document when this editor can open it, perhaps after bringing it up to date. */
export function check_tpx(tpx_json: unknown): StoredTpx {
  const tpx = tpx_json as StoredTpx;
  if (!is_record(tpx) || !is_record(tpx.theatre)) throw new LoadError(LoadErrorCode.LOAD_LOCAL_PROJECT_ERROR);
  const { type, version } = tpx;
  if (type && QUIB_TYPES.includes(type)) throw new LoadError(LoadErrorCode.QUIB_FILE_ERROR);
  if (type && type !== get_client_config().type) throw new LoadError(LoadErrorCode.TPX_TYPE_ERROR);
  if (version !== undefined && Number(version) <= NEWEST_REFUSED_VERSION) {
    throw new LoadError(LoadErrorCode.TPX_VERSION_TOO_LOW);
  }
  return tpx;
}
