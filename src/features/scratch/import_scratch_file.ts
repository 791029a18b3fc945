import { put } from 'typed-redux-saga';
import { get_intl } from '#app/i18n/intl.ts';
import { app_store } from '#app/store/app_store.ts';
import { action_show_loader } from '#app/store/loader_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { split_file_name } from '#app/utils/files.ts';
import { give_up_load } from '#files/load/load_failure.ts';
import { action_load_tpx } from '#files/load/project_load_actions.ts';
import { unless_cancelled } from '#files/load/unless_cancelled.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { convert_project } from './convert_project.ts';
import { read_sb3 } from './read_sb3.ts';

async function read_as_tpx(file: File, name: string) {
  const sb3 = await read_sb3(file);
  app_store.dispatch(show_toast({ content: 'scratch/sb3_notice' }));
  return convert_project(sb3, name || get_intl().formatMessage({ id: 'project/open_default_project' }));
}

function* open_sb3(file: File, name: string) {
  yield* put(action_show_loader({ is_show: true, type: 'loading_project' }));
  try {
    const tpx_json = yield* unless_cancelled(() => read_as_tpx(file, name));
    if (tpx_json) yield* put(action_load_tpx({ tpx_json, is_from_scratch: true }));
  } catch (error) {
    console.warn('The Scratch file cannot be imported', error);
    yield* give_up_load();
    show_error_toast('scratch/sb3_type_error');
  }
}

/** Opens a Scratch 3 file as a new project. The open one stays when that fails or the user gives it up. */
export function import_scratch_file(file: File) {
  const { file_name, file_type } = split_file_name(file.name);
  if (file_type === 'sb3') app_store.run_flow(open_sb3, file, file_name);
  else show_error_toast(file_type === 'sb2' ? 'scratch/sb2_notice' : 'scratch/sb3_type_error');
}
