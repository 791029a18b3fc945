import { get_project_info, get_work_source, type ProjectInfo, type WorkSource } from './project_info.ts';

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
  open_as?: 'direct_open' | 'copy';
  /** Co-editors hold the same document, so nothing in it may be repaired. */
  is_shared?: boolean;
  /** The user did not choose to leave the project before: what they were drawing stays open. */
  keeps_drafts?: boolean;
};

export type RequestedOrigin = {
  /** Keeps what is known of the open work, to which the document belongs. */
  retain_tpx_info?: boolean;
  origin?: ProjectOrigin;
};

export function get_requested_origin({ origin, retain_tpx_info }: RequestedOrigin): ProjectOrigin {
  return origin ?? (retain_tpx_info ? { info: get_project_info(), work_source: get_work_source() } : {});
}
