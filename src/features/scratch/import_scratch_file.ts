import { mark_as_told } from '#app/http/told_errors.ts';
import { get_intl } from '#app/i18n/intl.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { split_file_name } from '#app/utils/files.ts';
import { open_project } from '#files/load/open_project.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { show_file_notice } from '#ui_kit/notices/show_file_notice.ts';
import { convert_sb3 } from './convert_sb3.ts';

async function convert(file: File, name: string, signal: AbortSignal) {
  try {
    const project_name = name || get_intl().formatMessage({ id: 'project/open_default_project' });
    const converted = await convert_sb3({ file, project_name }, signal);
    app_store.dispatch(show_toast({ content: 'scratch/sb3_notice' }));
    return converted;
  } catch (error) {
    console.warn('The Scratch file cannot be imported', error);
    // The worker sends an event only when its own code could not be loaded.
    show_error_toast(error instanceof Event ? 'bad_network_notice' : 'scratch/sb3_type_error');
    mark_as_told(error);
    throw error;
  }
}

/** Opens a Scratch 3 file as a new project. The open one stays when that fails or the user gives it up. */
export async function import_scratch_file(file: File) {
  const { file_name, file_type } = split_file_name(file.name);
  if (file_type !== 'sb3')
    return show_error_toast(file_type === 'sb2' ? 'scratch/sb2_notice' : 'scratch/sb3_type_error');
  let is_partial = false;
  let too_long: string[] = [];
  const make = async (signal: AbortSignal) => {
    const { tpx, has_losses, cut_off } = await convert(file, file_name, signal);
    is_partial = has_losses;
    too_long = cut_off;
    return tpx;
  };
  if (!(await open_project({ make }))) return;
  if (is_partial) show_error_toast('upload_error/partial_error');
  if (too_long.length)
    app_store.dispatch(show_file_notice('scratch/blocks_left_out', 'scratch/too_many_blocks', too_long));
  report_click('Scratch文件-导入成功');
}
