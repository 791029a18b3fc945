import { WORK_TYPE } from '#app/config/application.ts';
import { to_backup_url } from '#app/config/cdn_hosts.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { fetch_json } from '#app/http/fetch_json.ts';
import { http_request } from '#app/http/http_client.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import type { CollRole } from '#coll';
import type { WorkSourceLabel } from '#document/project_document.ts';
import { new_project_info } from '#document/project_info.ts';

const api_url = (path: string) => `${get_client_config().creation_api}${path}`;

/** A work as the maker's server describes it. */
type WorkAnswer = {
  name: string;
  /** Its saved documents, the newest first. */
  source_urls: string[];
  /** The editor that it was made with. */
  ide_type: string;
  preview: string;
  /** Seconds. */
  updated_time?: number;
  published_status?: number;
  work_source_label?: WorkSourceLabel;
  parent_id?: string;
  sample_id?: string | number;
  role: CollRole;
  is_coll_work: boolean;
};

/** Where a cloud work comes from, and the editor that it was made with. */
export async function fetch_work_info(id: string) {
  const url = api_url(`/tavlon/work/ide/load/${id}`);
  const work = await http_request<WorkAnswer>({ url, withCredentials: true });
  const { ide_type, work_source_label, parent_id, sample_id = '', source_urls = [] } = work;
  return {
    ide_type,
    origin: {
      info: new_project_info({
        urls: source_urls,
        project_url: source_urls[0],
        // Saving makes a new work of one that belongs to another editor.
        project_id: ide_type === WORK_TYPE ? id : undefined,
        project_name: work.name,
        remote_preview: work.preview,
        timestamp: work.updated_time ?? 0,
        published_status: work.published_status ?? 0,
        is_coll_work: work.is_coll_work,
        role: work.role,
      }),
      work_source: work_source_label ? { work_source_label, parent_id } : undefined,
      sample_id: String(sample_id),
    },
  };
}

/** The URL of the document that a share code stands for. */
export async function decode_share_code(code: string) {
  const request = { url: api_url('/tavlon/work/tpx/decode'), method: 'POST', data: { code }, withCredentials: true };
  return (await http_request<{ tpx_url: string }>(request)).tpx_url;
}

/** The URL of a sample in the language of the editor. */
export async function fetch_sample_project_url(sample_id: string) {
  const { tpx_url } = (await fetch_json(api_url(`/tavlon/sample/${sample_id}`))) as { tpx_url: string };
  return (JSON.parse(tpx_url) as Record<string, string | undefined>)[get_language()];
}

/** Files of the content-delivery store have a second host. */
export async function fetch_project_json(url: string) {
  const backup = to_backup_url(url);
  return fetch_json(url).catch((error) => {
    if (backup === url) throw error;
    return fetch_json(backup);
  });
}
