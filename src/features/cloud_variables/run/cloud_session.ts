import { type CloudValue, type ListAction, update_list_by_action } from '#cloud_data';
import { cloud_variable_records } from '#document/cloud_variable_records.ts';
import { VariableScope, type VariableSpec, type Vorn } from '#vorn';
import type { CloudVariableSocket } from './cloud_variable_socket.ts';

/** What a run knows of the cloud. It outlasts the program's own restarts. */
export const cloud_session = {
  /** Absent while the program runs with local values. */
  socket: undefined as CloudVariableSocket | undefined,
  /** The last known value of each variable and list, by id. */
  values: new Map<string, CloudValue | unknown[]>(),
};

/** The values that a run starts with. */
export const get_cv_specs = (): VariableSpec[] =>
  Object.values(cloud_variable_records()).map(({ id, type }) => ({
    id,
    type: 'any',
    scope: VariableScope.global,
    value: structuredClone(cloud_session.values.get(id)) ?? (type === 'public_list' ? [] : 0),
  }));

export function set_cloud_value(vorn: Vorn, id: string, value: CloudValue) {
  cloud_session.values.set(id, value);
  vorn.get_runtime_manager().set_variable(id, value);
}

export function change_cloud_list(vorn: Vorn, id: string, actions: ListAction[]) {
  const data = vorn.get_runtime_data();
  // Between a run and its restart the runtime has no list that counts.
  const list = data.is_running() ? vorn.get_runtime_manager().lists_get(id) : cloud_session.values.get(id);
  if (!Array.isArray(list)) return;
  for (const action of actions) update_list_by_action(list, action);
  cloud_session.values.set(id, list);
  data.report_list_updated(id, list);
}
