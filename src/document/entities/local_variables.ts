/*
 * Adds copied variables to the open document, and finds and removes those that belong to given
 * actors or scenes.
 */
import { project_doc_ops } from '../edit/project_doc_ops.ts';
import { editor_parts } from '../editor_parts.ts';
import { open_document } from '../open_document.ts';
import type { VariableRecord } from '../project_document.ts';

/**
 * The record's keys are dropped, and what the stage returns, not the argument itself, goes into
 * the document.
 */
export const add_copied_variables = (variables: Record<string, VariableRecord>) =>
  project_doc_ops.variable.add_variables_by_copy(editor_parts.stage.place_copied_variables(Object.values(variables)));

/** The variables and lists that belong to these actors or scenes. */
export const local_variables_of = (entity_ids: string[]) =>
  Object.values(open_document().variables).filter(
    ({ is_global, current_entity }) => !is_global && current_entity && entity_ids.includes(current_entity),
  );

/**
 * The filtered list is complete before the first removal, so removing cannot disturb the loop.
 */
export function remove_entity_local_variables(entity_ids: string[]) {
  for (const { id } of local_variables_of(entity_ids)) project_doc_ops.variable.remove_variable(id);
}
