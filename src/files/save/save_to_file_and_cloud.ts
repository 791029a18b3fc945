import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { open_project_signal } from '#document/project_info.ts';
import type { SaveRequest } from '#document/save_request.ts';
import { export_save, get_remembered_file, save_quietly } from './export_save.ts';
import { uses_cloud } from './uses_cloud.ts';

/**
 * Saves to the cloud, and before that over the file that the desktop application remembers. Tells whether the cloud has the
 * project now, and the user has not left the file as somebody else has written it. A project that opens meanwhile is not
 * saved in place of this one.
 */
export async function save_to_file_and_cloud(request: SaveRequest) {
  const project = open_project_signal();
  const with_toast = !uses_cloud();
  const save_file = () => (request.is_timed_task ? save_quietly(with_toast) : export_save(true, with_toast));
  const path = get_remembered_file();
  const is_written = path !== undefined && (await save_file());
  if (project.aborted) return false;
  const is_left = path !== undefined && !is_written && get_fs_helper()?.has_changed(path);
  const written_file = is_written && uses_cloud() ? get_fs_helper()?.get_file_name() : undefined;
  const work = await editor_parts.save_to_cloud({ ...request, written_file });
  return work !== undefined && !is_left;
}
