import { create_action } from '#app/store/actions.ts';
import type { ProjectOrigin } from './project_load_actions.ts';

export const action_fetch_tpx_urls_by_id = create_action<{ id: string }>('project_fetch/fetch_tpx_urls_by_id');
export const action_fetch_tpx_by_code = create_action<{ code: string; pid: string }>('project_fetch/fetch_tpx_by_code');
export const action_fetch_tpx_by_url = create_action<{
  url: string;
  /** Keeps what is known of the work that the document belongs to. */
  retain_tpx_info?: boolean;
  origin?: ProjectOrigin;
}>('project_fetch/fetch_tpx_by_url');
