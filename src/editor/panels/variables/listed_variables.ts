import type { VariableRecord } from '#document/project_document.ts';

export type VariableKind = 'variable' | 'list';

/** What is not a list is a variable. */
const kind_of = ({ type }: VariableRecord): VariableKind => (type === 'list' ? 'list' : 'variable');

/** The variables or lists that the scripts of an entity can use: its own, and those of all. */
export function listed_variables(
  records: Record<string, VariableRecord>,
  order: string[],
  kind: VariableKind,
  entity_id: string,
) {
  const all = order.flatMap((id) => records[id] ?? []).filter((record) => kind_of(record) === kind);
  return {
    own: all.filter(({ is_global, current_entity }) => !is_global && current_entity === entity_id),
    global: all.filter(({ is_global }) => is_global),
  };
}
