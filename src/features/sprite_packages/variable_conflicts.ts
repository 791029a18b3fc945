import { make_variable_name_unique } from '#document/naming/variable_name_rules.ts';
import type { ActorRecord, ProjectDocument, VariableRecord } from '#document/project_document.ts';
import { rename_in_block_json } from '#document/references/block_data_references.ts';

export const names_of = (records: { name: string }[]) => records.map(({ name }) => name);

/** Each under a name that is neither taken nor given to one before it. */
function with_unique_names(variables: VariableRecord[], taken: string[]): VariableRecord[] {
  const renamed: VariableRecord[] = [];
  for (const variable of variables) {
    renamed.push({ ...variable, name: make_variable_name_unique(variable.name, [...taken, ...names_of(renamed)]) });
  }
  return renamed;
}

type ProjectVariables = Pick<ProjectDocument, 'variables' | 'cloud_variables'>;

const twin_of = ({ name, type }: VariableRecord, { variables }: ProjectVariables) =>
  Object.values(variables).find((own) => own.is_global && own.name === name && own.type === type);

/**
 * Sorts the variables that arrive. `duplicates` are globals that the project has too: the user merges them, or adds
 * them as `renamed`. All others are `accepted`, under another name where theirs is taken.
 */
export function check_duplicate_variables(arriving: VariableRecord[], project: ProjectVariables) {
  const own = Object.values(project.variables);
  const cloud_names = names_of(Object.values(project.cloud_variables));
  const global_names = [...cloud_names, ...names_of(own.filter(({ is_global }) => is_global))];
  const all_names = [...cloud_names, ...names_of(own)];

  const duplicates = arriving
    .filter((variable) => variable.is_global && twin_of(variable, project))
    .sort((a, b) => Number(a.type === 'list') - Number(b.type === 'list'));
  const others = arriving.filter((variable) => !duplicates.includes(variable));
  const locals = others.filter(({ is_global, name }) => !is_global && global_names.includes(name));
  const globals = others.filter(({ is_global, name }) => is_global && all_names.includes(name));
  const accepted = others.filter((variable) => !locals.includes(variable) && !globals.includes(variable));
  accepted.push(...with_unique_names(locals, [...global_names, ...names_of(accepted)]));
  accepted.push(...with_unique_names(globals, [...all_names, ...names_of(accepted)]));
  return { accepted, duplicates, renamed: with_unique_names(duplicates, [...all_names, ...names_of(accepted)]) };
}

/** Makes the actors use the project's variables. */
export function combine_duplicated_variables(
  duplicates: VariableRecord[],
  actors: ActorRecord[],
  project: ProjectVariables,
) {
  for (const duplicate of duplicates) {
    const twin = twin_of(duplicate, project);
    if (!twin) continue;
    for (const { block_data_json } of actors) rename_in_block_json(block_data_json, duplicate.id, twin.id, 'variable');
  }
}
