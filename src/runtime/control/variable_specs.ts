import type { ProjectDocument } from '#document/project_document.ts';
import { VariableScope, type VariableSpec } from '#vorn';

/** The browser's own copying takes several times as long for a list of millions. */
const copy_value = (value: unknown): unknown => {
  if (Array.isArray(value)) return value.map(copy_value);
  return typeof value === 'object' ? structuredClone(value) : value;
};

/** The project's variables and lists with the values that a run starts with. */
export const build_variable_specs = ({ variables }: Pick<ProjectDocument, 'variables'>): VariableSpec[] =>
  Object.values(variables).map(({ id, type, value, is_global, current_entity }) => ({
    id,
    type,
    value: copy_value(value),
    ...(is_global
      ? { scope: VariableScope.global }
      : { scope: VariableScope.entity, ...(current_entity !== undefined && { entity_id: current_entity }) }),
  }));
