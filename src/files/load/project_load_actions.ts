import { create_action } from '#app/store/actions.ts';

/** Opens a document. It has not been checked yet, so it may be anything. */
export const action_load_tpx_json = create_action<{
  tpx_json: unknown;
  /** Keeps what is known of the work that the document belongs to. */
  retain_tpx_info?: boolean;
}>('project_load/load_tpx_json');

/** Adds packages of actors and scenes to the open project. */
export const action_load_tpxp_jsons = create_action<{ tpxp_jsons: unknown[] }>('project_load/load_tpxp_jsons');
