import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { classify_project_files, classify_python_files } from '#app/utils/files.ts';
import { make_upload_errors } from '#assets/images/upload_errors.ts';
import { choose_images, import_image_files } from '#files/import/import_image_files.ts';
import { open_package_files } from '#files/import/open_package_files.ts';
import { action_load_tpx_by_file } from '#files/load/project_load_actions.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';

/**
 * Does with dropped files what their kinds ask for: opens a project, adds packages, and makes actors of images, or
 * styles of `owner_id`. A project is opened alone.
 */
export async function take_files(files: File[], owner_id?: string) {
  const { tpx_file: project, tpxp_file: packages, non_tpx_files } = classify_project_files(files);
  const { py_file, non_py_files: others } = classify_python_files(non_tpx_files);
  const show_error = make_upload_errors(files.length, 'drop');
  if (py_file) show_error('pyfile_error');
  if (project) {
    report_click('文件-拖入本地作品');
    after_unsaved_question(() => app_store.dispatch(action_load_tpx_by_file({ file: project, is_drag: true })));
    await choose_images(others, show_error);
    return;
  }
  if (packages.length > 0) {
    report_click('角色栏-拖入添加');
    open_package_files(packages, () => show_error('file_error'));
  }
  if (others.length > 0) {
    report_click(`${owner_id ? '造型栏' : '角色栏'}-拖入添加`);
    import_image_files(others, owner_id, show_error);
  }
}
