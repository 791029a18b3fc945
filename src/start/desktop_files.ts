import { get_fs_helper } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { settles } from '#app/store/when.ts';
import { has_open_project } from '#files/load/load_failure.ts';
import { open_project } from '#files/load/open_project.ts';
import { action_load_tpxp_jsons } from '#files/load/project_load_actions.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';

export const is_package_path = (path: string) => /\.tpxp4?$/i.test(path);

export const open_project_file = (path: string) => open_project({ path });

/** Adds the package's actors and scenes to the open project, whose own path stays remembered, or to one on its way. */
export async function add_package_file(path: string) {
  await settles(() => has_open_project() && !app_store.get_state().loader_state.is_show);
  try {
    const tpxp_json: unknown = JSON.parse(get_fs_helper()?.read_file(path) ?? '');
    app_store.dispatch(action_load_tpxp_jsons({ tpxp_jsons: [tpxp_json] }));
  } catch (error) {
    console.error(error);
    show_error_toast('open_project_error/bad_project_type');
  }
}
