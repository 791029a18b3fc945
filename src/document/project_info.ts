import { APPLICATION_VERSION } from '#app/config/work_type.ts';
import { CollRole } from './collaboration_terms.ts';
import { WorkSourceLabel } from './project_document.ts';
import { project_doc_adapter } from './store/project_doc_store.ts';

const TPX_VERSION = 25;

export const get_current_tpx_version = () => TPX_VERSION;

export const is_tpx_version_too_new = (version: number | string) => Number(version) > TPX_VERSION;

/** Whether a document written by that version of the application opens without a question. Patches don't matter. */
export function is_application_version_supported(version: string): boolean {
  if (version === '5.0.0') return true;
  const parts = version.split('.').map(Number);
  if (parts.length !== 3) return false;
  const own = APPLICATION_VERSION.split('.').map(Number);
  for (const i of [0, 1]) {
    const [ours, theirs] = [Number(own[i]), Number(parts[i])];
    if (ours !== theirs && !Number.isNaN(theirs)) return ours > theirs;
  }
  return true;
}

/** Where the open project comes from. */
export type ProjectInfo = {
  /** Cloud work id. */
  project_id?: string;
  project_name?: string;
  /** The document that the work was loaded from. */
  project_url?: string;
  /** The cover picture. */
  remote_preview?: string;
  /** Last update of the cloud work, in seconds. */
  timestamp: number;
  published_status: number;
  is_coll_work: boolean;
  role: CollRole;
  /** Which of the work's copies `project_url` is. */
  url_index: number;
};

export type WorkSource = { work_source_label: WorkSourceLabel; parent_id?: string };

const no_project: ProjectInfo = {
  timestamp: 0,
  published_status: 0,
  is_coll_work: false,
  role: CollRole.Author,
  url_index: 0,
};

let info = no_project;
/** Where copies of the work's document can be fetched. */
let urls: string[] = [];
let source: WorkSource = { work_source_label: WorkSourceLabel.NONE };

export const get_project_info = (): ProjectInfo => info;

export function set_project_info(
  work_urls: string[],
  url_index: number,
  project_id: string | undefined,
  project_name: string,
  remote_preview: string,
  timestamp = 0,
  published_status = 0,
  is_coll_work = false,
  role: CollRole = CollRole.Author,
) {
  urls = work_urls;
  info = {
    project_id,
    project_name,
    project_url: work_urls[url_index],
    remote_preview,
    timestamp,
    published_status,
    is_coll_work,
    role,
    url_index,
  };
}

export function set_project_id(project_id: string | undefined) {
  info = { ...info, project_id };
}

export function set_project_url(project_url: string | undefined) {
  info = { ...info, project_url };
}

/** The next copy of the work to try when one cannot be loaded; nothing after the last. */
export function next_project_url(): string | undefined {
  if (info.url_index + 1 > urls.length) return undefined;
  info = { ...info, url_index: info.url_index + 1 };
  return urls[info.url_index];
}

export function set_work_source(work_source_label: WorkSourceLabel = WorkSourceLabel.NONE, parent_id?: string) {
  source = { work_source_label, parent_id };
}

export const get_work_source = (): WorkSource => source;

export const clear_work_source = () => set_work_source();

/** Leaves the open project, before another is opened. The work source stays: whoever opens the next one sets it. */
export function reset_project_info() {
  urls = [];
  info = no_project;
  project_doc_adapter.clearDoc();
}
