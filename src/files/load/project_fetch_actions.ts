import { create_action } from '#app/store/actions.ts';
import type { ProjectOrigin, RequestedOrigin } from '#document/project_origin.ts';

/** Opens a work of the cloud. */
export const action_fetch_tpx_urls_by_id = create_action<{ id: string; open_as?: ProjectOrigin['open_as'] }>(
  'project_fetch/fetch_tpx_urls_by_id',
);
/** Opens what a share code stands for; `pid` names the application that gave it. */
export const action_fetch_tpx_by_code = create_action<{ code: string; pid: string }>('project_fetch/fetch_tpx_by_code');
export const action_fetch_tpx_by_url = create_action<RequestedOrigin & { url: string }>(
  'project_fetch/fetch_tpx_by_url',
);
/** Adds packages of actors and scenes, under the names given. */
export const action_fetch_tpxps_by_urls = create_action<{ urls: { url: string; name: string }[] }>(
  'project_fetch/fetch_tpxps_by_urls',
);
