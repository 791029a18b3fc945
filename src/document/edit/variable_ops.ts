import { open_document } from '../open_document.ts';
import type { VariableEditType, VariableRecord } from '../project_document.ts';
import { apply_ops, insert, move, remove, set } from './doc_ops.ts';

type VariableEdit = { variable_id: string; edit_type: VariableEditType } & Partial<
  Pick<VariableRecord, VariableEditType>
>;

export const variable = {
  /** A new variable or list comes first. */
  add_variable(record: VariableRecord) {
    apply_ops(insert(['variables', record.id], record), insert(['variable_order', 0], record.id));
  },

  /** Copies come last, in their order. */
  add_variables_by_copy(records: VariableRecord[]) {
    const end = open_document().variable_order.length;
    apply_ops(
      ...records.map((record) => insert(['variables', record.id], record)),
      ...records.toReversed().map((record) => insert(['variable_order', end], record.id)),
    );
  },

  /** A co-editor may have been faster. */
  remove_variable(variable_id: string) {
    if (!open_document().variables[variable_id]) return;
    const index = open_document().variable_order.indexOf(variable_id);
    apply_ops(remove(['variables', variable_id]), index < 0 ? null : remove(['variable_order', index]));
  },

  /** Gives the field named by `edit_type` its new value. */
  set_variable(edit: VariableEdit) {
    apply_ops(set(['variables', edit.variable_id, edit.edit_type], edit[edit.edit_type]));
  },

  set_variable_order(from: number, to: number) {
    apply_ops(move(['variable_order', from], ['variable_order', to]));
  },
};
