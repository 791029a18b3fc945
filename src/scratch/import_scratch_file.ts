import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { action_show_loader } from '#app/store/loader_state.ts';
import { split_file_name } from '#app/utils/files.ts';
import { action_load_tpx } from '#files/load/project_load_actions.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { show_toast } from '#ui_kit/notices/toast_state.ts';
import { convert_project } from './convert_project.ts';
import { read_sb3 } from './read_sb3.ts';

const { dispatch } = app_store;

/** Opens a Scratch 3 file as a new project. The open one stays when that fails. */
export async function import_scratch_file(file: File) {
  const { file_name, file_type } = split_file_name(file.name);
  if (file_type !== 'sb3')
    return show_error_toast(file_type === 'sb2' ? 'scratch/sb2_notice' : 'scratch/sb3_type_error');
  dispatch(action_show_loader({ is_show: true, type: 'loading_project' }));
  try {
    const sb3 = await read_sb3(file);
    dispatch(show_toast({ content: 'scratch/sb3_notice' }));
    const name = file_name || get_intl().formatMessage({ id: 'project/open_default_project' });
    dispatch(action_load_tpx({ tpx_json: await convert_project(sb3, name), is_from_scratch: true }));
  } catch (error) {
    console.warn('The Scratch file cannot be imported', error);
    dispatch(action_show_loader({ is_show: false, type: 'loading_project' }));
    show_error_toast('scratch/sb3_type_error');
  }
}
