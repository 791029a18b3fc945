import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { editor_parts } from '#document/editor_parts.ts';
import type { SaveRequest } from '#document/save_request.ts';
import { export_save, get_remembered_file } from './export_save.ts';
import { uses_cloud } from './uses_cloud.ts';

/** Saves to the cloud, and before that over the file that the desktop application remembers. */
export async function save_to_file_and_cloud(request: SaveRequest) {
  const has_file = get_remembered_file() && (await export_save(true, !uses_cloud()));
  const written_file = has_file && uses_cloud() ? get_fs_helper()?.get_file_name() : undefined;
  return editor_parts.save_to_cloud({ ...request, written_file });
}
