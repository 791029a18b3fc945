import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { editor_parts } from '../editor_parts.ts';
import { open_document } from '../open_document.ts';
import type { VariableRecord } from '../project_document.ts';

export const add_copied_variables = (variables: Record<string, VariableRecord>) =>
  project_doc_ops.variable.add_variables_by_copy(editor_parts.stage.place_copied_variables(Object.values(variables)));

/** Removes the variables and lists that belonged to these actors or scenes. */
export function remove_entity_local_variables(entity_ids: string[]) {
  for (const { id, is_global, current_entity } of Object.values(open_document().variables)) {
    if (!is_global && current_entity && entity_ids.includes(current_entity)) {
      project_doc_ops.variable.remove_variable(id);
    }
  }
}
