import { create_action } from '#app/store/actions.ts';
import type { RequestedOrigin } from '#document/project_origin.ts';

/** Opens a document. It has not been checked yet, so it may be anything. */
export const action_load_tpx_json = create_action<RequestedOrigin & { tpx_json: unknown }>(
  'project_load/load_tpx_json',
);

/** Opens a file that the user has chosen or dropped. */
export const action_load_tpx_by_file = create_action<{ file: File; is_drag?: boolean }>(
  'project_load/load_tpx_by_file',
);

/** Opens a document, which may have been made of a Scratch file. */
export const action_load_tpx = create_action<{ tpx_json: unknown; is_from_scratch?: boolean }>('project_load/load_tpx');

/** Adds packages of actors and scenes to the open project. */
export const action_load_tpxp_jsons = create_action<{ tpxp_jsons: unknown[] }>('project_load/load_tpxp_jsons');
