import type { ProjectDocument } from '#document/project_document.ts';
import { VariableScope, type VariableSpec } from '#vorn';
import { copy_list } from '../copy_list.ts';

/** The project's variables and lists with the values that a run starts with. */
export const build_variable_specs = ({ variables }: Pick<ProjectDocument, 'variables'>): VariableSpec[] =>
  Object.values(variables).map(({ id, type, value, is_global, current_entity }) => ({
    id,
    type,
    value: Array.isArray(value) ? copy_list(value) : structuredClone(value),
    ...(is_global
      ? { scope: VariableScope.global }
      : { scope: VariableScope.entity, ...(current_entity !== undefined && { entity_id: current_entity }) }),
  }));
