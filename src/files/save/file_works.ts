/**
 * To which cloud work each file of this computer belongs. Without it, a file that is saved to both would become another
 * work in every session.
 */
import { md5 } from 'js-md5';
import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { page_storage } from '#app/utils/page_storage.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import { get_project_info, open_project_signal, set_project_info } from '#document/project_info.ts';
import { fetch_work_info } from '../load/project_load_api.ts';

/** `version` is the newest that the cloud had when the file was written. */
type FileWork = { user_id: string; work_id: string; version?: string };
/** The digest tells whether it is still the file that was written here. */
type WrittenFile = { digest: string; work?: FileWork };

const KEY = 'written_files';
const MOST = 200;
/** In ms. Of a server that has gone silent. */
const ANSWER_TIME = 20_000;

function written_files(): Record<string, WrittenFile | undefined> {
  try {
    return JSON.parse(page_storage.get(KEY) ?? '{}');
  } catch {
    return {};
  }
}

function note(path: string, file: WrittenFile) {
  const { [path]: _, ...others } = written_files();
  const entries = [...Object.entries(others), [path, file]].slice(-MOST);
  page_storage.set(KEY, JSON.stringify(Object.fromEntries(entries)));
}

/** Nothing for a file that is gone, or that somebody else has written. */
export function find_work_of_file(path: string) {
  const { digest, work } = written_files()[path] ?? {};
  const files = get_fs_helper();
  if (!work || !files?.exists(path)) return undefined;
  return digest === md5(files.read_file(path)) ? work : undefined;
}

function open_work(): FileWork | undefined {
  const { project_id, urls } = get_project_info();
  const { user_id } = app_store.get_state().userinfo_state;
  return project_id && user_id ? { user_id, work_id: project_id, version: urls[0] } : undefined;
}

/** After a file was written with the open project, which may have no work yet: then it keeps the one that it had. */
export function note_written_file(path: string, content: string, earlier?: FileWork) {
  note(path, { digest: md5(content), work: open_work() ?? earlier });
}

/** After a save to both. */
export function note_saved_work(path: string) {
  const file = written_files()[path];
  if (file) note(path, { ...file, work: open_work() });
}

/**
 * Before a save to the cloud: the open project is no new work if its file has one. That may belong to another user, be
 * shared, or have been saved elsewhere since; then it is left alone.
 */
export async function take_up_work_of_file(cancelled: AbortSignal) {
  const project = open_project_signal();
  const path = get_fs_helper()?.get_path();
  if (!path || get_project_info().project_id) return;
  const work = find_work_of_file(path);
  if (!work || work.user_id !== app_store.get_state().userinfo_state.user_id) return;
  const waiting = AbortSignal.any([cancelled, AbortSignal.timeout(ANSWER_TIME)]);
  const asked = fetch_work_info(work.work_id, { caller_tells: true });
  const found = await unless_aborted(waiting, asked).catch(() => undefined);
  const info = found?.origin.info;
  if (project.aborted || !info?.project_id || info.is_coll_work || info.urls[0] !== work.version) return;
  set_project_info({ ...info, project_name: get_project_info().project_name });
}
