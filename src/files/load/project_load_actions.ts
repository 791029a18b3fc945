import { create_action } from '#app/store/actions.ts';
import type { ProjectInfo, WorkSource } from '#document/project_info.ts';
import type { StoredTpx } from './check_tpx.ts';

/**
 * Where a project comes from, as far as its document does not say it. It travels with the request to open the project
 * and holds from the moment in which the project takes the place of the open one.
 */
export type ProjectOrigin = {
  info?: ProjectInfo;
  work_source?: WorkSource;
  /** The sample that the work was made from. */
  sample_id?: string;
  /** The file on this computer that saving writes to. */
  file_path?: string;
  /** The user has chosen how to open a work of the editor before this one. */
  open_as?: 'itself' | 'copy';
};

/** Opens a document. It has not been checked yet, so it may be anything. */
export const action_load_tpx_json = create_action<{
  tpx_json: unknown;
  /** Keeps what is known of the work that the document belongs to. */
  retain_tpx_info?: boolean;
  origin?: ProjectOrigin;
}>('project_load/load_tpx_json');

/** Opens a file that the user has chosen or dropped. */
export const action_load_tpx_by_file = create_action<{ file: File; is_drag?: boolean }>(
  'project_load/load_tpx_by_file',
);

/** Opens a file of this computer by its path: in the desktop application only. */
export const action_load_tpx_by_path = create_action<{ path: string }>('project_load/load_tpx_by_path');

/** Opens a checked document without a question. */
export const action_load_tpx = create_action<{
  tpx_json: StoredTpx;
  is_from_scratch?: boolean;
  origin?: ProjectOrigin;
}>('project_load/load_tpx');

/** Adds packages of actors and scenes to the open project. */
export const action_load_tpxp_jsons = create_action<{ tpxp_jsons: unknown[] }>('project_load/load_tpxp_jsons');
