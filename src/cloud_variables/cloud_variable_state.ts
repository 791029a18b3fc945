import { create_action, create_reducer } from '#app/store/actions.ts';
import type { CloudVariableRecord } from '#document/project_document.ts';

type CloudVariableState = {
  /** The document's records, oldest first. */
  records: CloudVariableRecord[];
};

export const action_set_cv_records = create_action<CloudVariableRecord[]>('cloud_variable/action_set_cv_records');

export const cloud_variable_state = create_reducer<CloudVariableState>({ records: [] }, (on) => {
  on(action_set_cv_records, (state, records) => ({ ...state, records }));
});
