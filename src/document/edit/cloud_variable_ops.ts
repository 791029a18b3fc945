import type { CloudVariableRecord } from '../project_document.ts';
import { apply_ops, insert, remove, set } from './doc_ops.ts';
import { switch_on } from './toolbox_ops.ts';

type MonitorField = 'visible' | 'offset' | 'scale' | 'position';
type CloudVariableEdit = { variable_id: string; edit_type: MonitorField } & Partial<
  Pick<CloudVariableRecord, MonitorField>
>;

export const cloud_variable = {
  add_cloud_variable(record: CloudVariableRecord) {
    const category = record.type === 'public_list' ? 'cloud_list' : 'cloud_variable';
    apply_ops(switch_on(category), insert(['cloud_variables', record.id], record));
  },

  remove_cloud_variable(id: string) {
    apply_ops(remove(['cloud_variables', id]));
  },

  /** Changes how the monitor stands on the stage; name and value live in the cloud. */
  set_cloud_variable(edit: CloudVariableEdit) {
    apply_ops(set(['cloud_variables', edit.variable_id, edit.edit_type], edit[edit.edit_type]));
  },
};
