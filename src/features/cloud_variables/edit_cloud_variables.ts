import { v4 as new_id } from 'uuid';
import { app_store } from '#app/store/app_store.ts';
import { type CVType, CvErrorCode } from '#cloud_data';
import { CollRole } from '#coll';
import { cloud_variable_records } from '#document/cloud_variable_records.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import type { CloudVariableRecord } from '#document/project_document.ts';
import { SaveFailure } from '#features/cloud/save/save_failures.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { create_cv, delete_cv, error_code_of, synchronize_cv } from './cloud_variable_api.ts';

const open_work_id = () => app_store.get_state().project_state.work_id;

/** The service may have carried out a request whose answer got lost, so it is told what the project has. */
function tell_failure(work_id: string, error_code: string | undefined, notice: string) {
  const content = `cloud_variable/${error_code === CvErrorCode.NO_PERMISSION ? 'no_permission' : notice}`;
  show_error_toast(content);
  if (work_id === open_work_id()) synchronize_cv(work_id).catch(console.warn);
}

/** Creates it at the service, then in the project if it is still wanted. A failure has been told to the user. */
export async function create_cloud_variable(
  name: string,
  type: CVType,
  is_wanted: () => boolean,
): Promise<{ id?: string; error_code?: string }> {
  const work_id = open_work_id();
  if (!work_id) return {};
  try {
    const cvid = await create_cv(name, work_id, type);
    if (work_id !== open_work_id() || !is_wanted()) {
      await delete_cv(cvid, work_id);
      return {};
    }
    const position = get_stage_facade().get_next_cv_position(type === 'public_list');
    const record: CloudVariableRecord = { id: new_id(), cvid, name, position, type, scale: 1, visible: true };
    if (type === 'public_list') record.offset = { x: 0, y: 0 };
    project_doc_ops.cloud_variable.add_cloud_variable(record);
    void save_to_cloud();
    return { id: record.id };
  } catch (error) {
    const error_code = error_code_of(error);
    tell_failure(work_id, error_code, error_code === CvErrorCode.TYPE_LIMIT ? `max_limit_${type}` : 'add_error');
    return { error_code };
  }
}

/** A project that is not in the cloud, such as a file, has the record only. */
export async function delete_cloud_variable({ id, cvid }: CloudVariableRecord) {
  const work_id = open_work_id();
  try {
    if (work_id) await delete_cv(cvid, work_id);
  } catch (error) {
    return tell_failure(work_id ?? '', error_code_of(error), 'remove_error');
  }
  if (work_id !== open_work_id() || !cloud_variable_records()[id]) return;
  project_doc_ops.cloud_variable.remove_cloud_variable(id);
  if (work_id) void save_to_cloud();
}

/** The last step of a save: a copy, or an older version, brings variables that the service does not know yet. */
export async function sync_after_save(work_id: string) {
  const is_author = app_store.get_state().project_state.role === CollRole.Author;
  if (!is_author || Object.keys(cloud_variable_records()).length === 0) return;
  await synchronize_cv(work_id).catch((error) => {
    const is_too_many = error_code_of(error) === CvErrorCode.SYNC_LIMIT;
    throw new SaveFailure(is_too_many ? 'SYNC_CLOUD_VARIABLE_LIMIT_ERROR' : 'SYNC_CLOUD_VARIABLE_ERROR');
  });
}
