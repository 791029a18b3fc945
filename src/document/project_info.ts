import { APPLICATION_VERSION } from '#app/config/application.ts';
import { app_store } from '#app/store/app_store.ts';
import { compare_versions } from '#app/utils/versions.ts';
import { CollRole, PROJECT_VERSION } from '#coll';
import { WorkSourceLabel } from './project_document.ts';
import { action_set_project_state } from './project_state.ts';
import { project_doc_adapter } from './store/project_doc_store.ts';

export const get_current_tpx_version = () => PROJECT_VERSION;

export const is_tpx_version_too_new = (version: number | string) => Number(version) > PROJECT_VERSION;

const without_patch = (version: string) => version.split('.').slice(0, 2).join('.');

/** Whether a document written by that version of the application opens without a question. Patches don't matter. */
export const is_application_version_supported = (version: string) =>
  version === '5.0.0' ||
  (version.split('.').length === 3 &&
    compare_versions(without_patch(version), without_patch(APPLICATION_VERSION)) !== 1);

/** What the maker's server knows of a project. */
export type ProjectInfo = {
  /** Where the work's saved documents can be fetched, the newest first. */
  urls: string[];
  /** Which of them `project_url` is. */
  url_index: number;
  /** Cloud work id. */
  project_id?: string;
  project_name?: string;
  /** The document that the work was loaded from. */
  project_url?: string;
  /** The cover image. */
  remote_preview?: string;
  /** Last update of the cloud work, in seconds. */
  timestamp: number;
  published_status: number;
  is_coll_work: boolean;
  role: CollRole;
};

export type WorkSource = { work_source_label: WorkSourceLabel; parent_id?: string };

/** A project that no server knows, with what is known of it all the same. */
export const new_project_info = (known: Partial<ProjectInfo> = {}): ProjectInfo => ({
  urls: [],
  url_index: 0,
  timestamp: 0,
  published_status: 0,
  is_coll_work: false,
  role: CollRole.Author,
  ...known,
});

/** The same work with the saved document before this one; nothing after the last. */
export function next_saved_copy(work: ProjectInfo): ProjectInfo | undefined {
  const url_index = work.url_index + 1;
  const project_url = work.urls[url_index];
  return project_url === undefined ? undefined : { ...work, url_index, project_url };
}

/** The saved documents of the open work. All else that is known of it stands in `project_state`. */
let documents: Pick<ProjectInfo, 'urls' | 'url_index' | 'project_url'> = new_project_info();
let source: WorkSource = { work_source_label: WorkSourceLabel.NONE };

let closing = new AbortController();

/**
 * Aborts as soon as the open project begins to give way to another; the shared document of the same work may be opened
 * anew meanwhile. Whoever waits for something on behalf of a project takes the signal first, and looks at it, or cancels
 * by it, afterwards.
 */
export const open_project_signal = () => closing.signal;

export function close_project() {
  closing.abort();
  closing = new AbortController();
}

/** Of the open project. */
export function get_project_info(): ProjectInfo {
  const { work_id, work_name, preview, timestamp, published_status, is_coll_work, role } =
    app_store.get_state().project_state;
  return {
    ...documents,
    project_id: work_id,
    project_name: work_name,
    remote_preview: preview,
    timestamp: timestamp / 1000,
    published_status,
    is_coll_work,
    role,
  };
}

export function set_project_info({
  urls,
  url_index,
  project_url,
  project_id,
  project_name = '',
  remote_preview = '',
  timestamp,
  ...shared
}: ProjectInfo) {
  documents = { urls, url_index, project_url };
  app_store.dispatch(
    action_set_project_state({
      ...shared,
      work_id: project_id,
      work_name: project_name,
      preview: remote_preview,
      timestamp: timestamp * 1000,
    }),
  );
}

export const set_project_id = (work_id: string) => void app_store.dispatch(action_set_project_state({ work_id }));

/** The newest version, which this editor has stored. */
export function add_project_url(url: string) {
  documents = { urls: [url, ...documents.urls], url_index: 0, project_url: url };
}

export function set_work_source(work_source_label: WorkSourceLabel = WorkSourceLabel.NONE, parent_id?: string) {
  source = { work_source_label, parent_id };
}

export const get_work_source = (): WorkSource => source;

/** Leaves the open project without another to take its place. */
export function reset_project_info() {
  close_project();
  set_project_info(new_project_info());
  project_doc_adapter.clearDoc();
}
