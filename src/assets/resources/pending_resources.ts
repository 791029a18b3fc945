import { app_store } from '#app/store/app_store.ts';

/** Addresses of files uploaded for a work that has no id yet; the cloud save binds them to it. */
let pending: string[] = [];

export function add_pending_resource(url: string) {
  if (!app_store.get_state().project_state.work_id) pending.push(url);
}

export const get_pending_resources = (): readonly string[] => pending;

export function clear_pending_resources() {
  pending = [];
}
