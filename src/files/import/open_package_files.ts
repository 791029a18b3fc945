import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { read_as_text } from '#app/utils/read_files.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';
import { is_of_earlier_editor } from '../load/prepare_tpx.ts';
import { action_load_tpxp_jsons } from '../load/project_load_actions.ts';

/** The most packages of actors and scenes that are added at once. */
export const PACKAGE_DROP_LIMIT = 10;

async function read_package(file: File): Promise<unknown> {
  try {
    return JSON.parse(await read_as_text(file));
  } catch {
    return undefined;
  }
}

/** Adds packages of actors and scenes to the open project. `on_error`: at least one of them is none. */
export async function open_package_files(files: File[], on_error: () => void) {
  if (files.length === 0) return;
  if (files.length > PACKAGE_DROP_LIMIT) {
    const texts = { title: 'upload_error/upload_fail', content: 'backpack/notice/tpxp_limit' };
    app_store.dispatch(show_snackbar({ ...texts, type: 'common' }));
    return;
  }
  const read = await Promise.all(files.map(read_package));
  const tpxp_jsons = read.filter((tpxp) => typeof tpxp === 'object' && tpxp !== null) as { version?: unknown }[];
  if (tpxp_jsons.length < files.length) on_error();
  for (const { version } of tpxp_jsons) {
    // They are counted, to learn how long they must still be read.
    if (is_of_earlier_editor(version)) report_click('tpx兼容-本地打开tpxp');
  }
  if (tpxp_jsons.length > 0) app_store.dispatch(action_load_tpxp_jsons({ tpxp_jsons }));
}
