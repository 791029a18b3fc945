/**
 * What scripts use of the project and the entity that they are copied from: functions, variables and styles. By the
 * time they arrive, another entity or another project may be shown, and what they name may have another name or be gone.
 */
import { v4 as new_id } from 'uuid';
import { app_store } from '#app/store/app_store.ts';
import { filter_values } from '#document/builders/map_values.ts';
import { add_copied_variables } from '#document/entities/local_variables.ts';
import { get_entity_kind } from '#document/entity_kind.ts';
import { make_variable_name_unique } from '#document/naming/variable_name_rules.ts';
import { open_document } from '#document/open_document.ts';
import type { StyleRecord, VariableRecord } from '#document/project_document.ts';
import { collect_referenced_values, rename_references_in } from '#document/references/block_data_references.ts';
import { type BlockDataJson, type BlockRecord, get_free_name, Plyk, type Procedure } from '#plyk';
import { project_procedures } from '../procedures/project_procedures.ts';

type CarriedFunction = { procedure: Procedure; definition: BlockDataJson };

type NamedStyle = Pick<StyleRecord, 'id' | 'name'>;

export type Belongings = {
  /** By the names that the scripts call them by. */
  functions: Map<string, CarriedFunction>;
  variables: VariableRecord[];
  /** All of the entity. */
  styles: NamedStyle[];
};

const called_functions = (scripts: BlockDataJson) => [
  ...collect_referenced_values(scripts, 'procedures_2_call'),
  ...collect_referenced_values(scripts, 'procedure'),
];

/** The functions that scripts call, and those that these call, as far as `find` knows them. */
function find_functions(scripts: BlockDataJson, find: (name: string) => CarriedFunction | undefined) {
  const found = new Map<string, CarriedFunction>();
  const names = new Set(called_functions(scripts));
  // The set grows while it is walked.
  for (const name of names) {
    const carried = find(name);
    if (!carried) continue;
    found.set(name, carried);
    for (const called of called_functions(carried.definition)) names.add(called);
  }
  return found;
}

function read_function(name: string): CarriedFunction | undefined {
  const procedure = project_procedures.get_procedure_by_name(name);
  if (!procedure) return undefined;
  const { scenes, actors } = open_document().theatre;
  const owner = Object.values({ ...scenes, ...actors }).find(
    ({ block_data_json }) => block_data_json?.blocks[procedure.def_id],
  );
  return owner && { procedure, definition: stack_from(procedure.def_id, owner.block_data_json) };
}

/** A block with everything that hangs on it. */
function stack_from(root: string, { blocks, connections }: BlockDataJson): BlockDataJson {
  const ids = new Set([root]);
  for (const id of ids) for (const child of Object.keys(connections[id] ?? {})) ids.add(child);
  const is_in_stack = (_: unknown, id: string) => ids.has(id);
  return structuredClone({
    blocks: filter_values(blocks, is_in_stack),
    connections: filter_values(connections, is_in_stack),
    comments: {},
  });
}

const is_seen_by = (entity_id: string) => (variable: VariableRecord) =>
  variable.is_global || variable.current_entity === entity_id;

function styles_of(entity_id: string): NamedStyle[] {
  const { theatre } = open_document();
  const ids = theatre[get_entity_kind(entity_id)][entity_id]?.styles ?? [];
  return ids.map((id) => ({ id, name: theatre.styles[id]?.name ?? '' }));
}

/** Of scripts of the entity that is shown. */
export function collect_belongings(scripts: BlockDataJson): Belongings {
  const { current_entity } = app_store.get_state().theatre_state;
  const functions = find_functions(scripts, read_function);
  const parts = [scripts, ...[...functions.values()].map(({ definition }) => definition)];
  const ids = new Set(parts.flatMap((part) => [...collect_referenced_values(part, 'variable')]));
  const variables = [...ids].flatMap((id) => open_document().variables[id] ?? []).filter(is_seen_by(current_entity));
  return { functions, variables: structuredClone(variables), styles: styles_of(current_entity) };
}

/**
 * Gives the scripts as the entity can run them, and the project the variables that they lack. Functions that the project
 * lacks come after the scripts, each as a script of its own. Changes the scripts.
 */
export function settle_belongings(
  scripts: BlockDataJson,
  { functions, variables, styles }: Belongings,
  entity_id: string,
) {
  const complete = settle_functions(scripts, functions);
  settle_styles(complete, styles, entity_id);
  settle_variables(complete, variables, entity_id);
  return complete;
}

/** The function that a call means now: the same one, whatever its name, or else one that has the name. */
const find_present = ({ def_id, name }: Procedure) =>
  project_procedures.get_procedure_by_def(def_id) ?? project_procedures.get_procedure_by_name(name);

function settle_functions(scripts: BlockDataJson, functions: Belongings['functions']): BlockDataJson {
  const defined = collect_referenced_values(scripts, 'procedures_2_def');
  const missing = find_functions(scripts, (name) => {
    const carried = functions.get(name);
    return carried && !defined.has(name) && !find_present(carried.procedure) ? carried : undefined;
  });
  let complete = scripts;
  for (const { definition } of missing.values()) {
    const { blocks, connections } = Plyk.json.reset_element_ids(definition);
    complete = {
      ...complete,
      blocks: { ...complete.blocks, ...blocks },
      connections: { ...complete.connections, ...connections },
    };
  }

  const new_names = new Map<string, string>();
  const taken = new Set(project_procedures.get_occupied_procedure_names());
  for (const name of collect_referenced_values(complete, 'procedures_2_def')) {
    new_names.set(name, get_free_name(name, taken));
    taken.add(new_names.get(name) as string);
  }
  for (const [name, { procedure }] of functions) {
    const present = new_names.has(name) ? undefined : find_present(procedure);
    if (!present) continue;
    new_names.set(name, present.name);
  }
  for (const kind of ['procedures_2_def', 'procedures_2_call', 'procedure'] as const)
    rename_references_in(complete, kind, (name) => new_names.get(name) ?? name);
  return complete;
}

/** What the entity has under the name of a style counts as that style. */
function settle_styles(scripts: BlockDataJson, styles: NamedStyle[], entity_id: string) {
  const own = styles_of(entity_id);
  rename_references_in(scripts, 'style', (id) => {
    const carried = styles.find((style) => style.id === id);
    const present = own.find((style) => style.id === id) ?? own.find(({ name }) => name === carried?.name);
    return present?.id ?? id;
  });
}

function settle_variables(scripts: BlockDataJson, variables: VariableRecord[], entity_id: string) {
  for (const carried of variables) {
    const { current_entity: owner } = carried;
    const names_owner = ({ fields }: BlockRecord) => Object.values(fields).some((value) => value === owner);
    const of_owner = filter_values(scripts.blocks, names_owner);
    const others = filter_values(scripts.blocks, (block) => !names_owner(block));
    // "lives of Cat" means the cat's, wherever it is said.
    if (owner && open_document().theatre.actors[owner])
      settle_variable({ ...scripts, blocks: of_owner }, carried, owner);
    settle_variable({ ...scripts, blocks: others }, carried, entity_id);
  }
}

/** What the entity sees under the name and kind of a variable that it does not see counts as that variable. */
function settle_variable(scripts: BlockDataJson, carried: VariableRecord, entity_id: string) {
  const present = Object.values(open_document().variables);
  const seen = present.filter(is_seen_by(entity_id));
  const is_used = collect_referenced_values(scripts, 'variable').has(carried.id);
  if (!is_used || seen.some(({ id }) => id === carried.id)) return;
  const twin = seen.find(({ name, type }) => name === carried.name && type === carried.type);
  // Another sprite's own variable stays with it: these scripts get one like it.
  const is_free = !open_document().variables[carried.id];
  const id = twin?.id ?? (is_free ? carried.id : new_id());
  rename_references_in(scripts, 'variable', (old_id) => (old_id === carried.id ? id : old_id));
  if (twin) return;
  const rivals = [...(carried.is_global ? present : seen), ...Object.values(open_document().cloud_variables)];
  const name = make_variable_name_unique(
    carried.name,
    rivals.map((rival) => rival.name),
  );
  const owner = !carried.is_global && { current_entity: entity_id };
  add_copied_variables({ [id]: { ...carried, id, name, ...owner } });
}
