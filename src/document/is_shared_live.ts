import { app_store } from '#app/store/app_store.ts';

/** Whether a record that is written now reaches co-editors as it is. */
export function is_shared_live() {
  const { is_coll_work_connected, is_coll_doc_uploading } = app_store.get_state().project_state;
  return is_coll_work_connected || is_coll_doc_uploading;
}
