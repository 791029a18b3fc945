/** Copied scripts can be pasted into another project: the clipboard keeps the variables and functions that they use. */
import { app_store } from '#app/store/app_store.ts';
import { filter_values } from '#document/builders/map_values.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { make_variable_name_unique } from '#document/naming/variable_name_rules.ts';
import { open_document } from '#document/open_document.ts';
import type { VariableRecord } from '#document/project_document.ts';
import { collect_referenced_values, rename_references_in } from '#document/references/block_data_references.ts';
import { type BlockDataJson, Plyk, type WorkspaceSvg } from '#plyk';
import { project_procedures } from '../procedures/project_procedures.ts';
import { move_beside } from './move_beside.ts';
import { receive_scripts } from './receive_scripts.ts';

let functions = new Map<string, BlockDataJson>();
let variables: VariableRecord[] = [];

const shown = () => app_store.get_state().theatre_state;

const with_scripts = (scripts: BlockDataJson, more: BlockDataJson): BlockDataJson => ({
  blocks: { ...scripts.blocks, ...more.blocks },
  connections: { ...scripts.connections, ...more.connections },
  comments: { ...scripts.comments, ...more.comments },
});

const called_functions = (scripts: BlockDataJson) => [
  ...collect_referenced_values(scripts, 'procedures_2_call'),
  ...collect_referenced_values(scripts, 'procedure'),
];

/** The functions that scripts call, and those that these call, as far as `find` knows them. */
function find_functions(scripts: BlockDataJson, find: (name: string) => BlockDataJson | undefined) {
  const found = new Map<string, BlockDataJson>();
  const names = new Set(called_functions(scripts));
  // The set grows while it is walked.
  for (const name of names) {
    const definition = find(name);
    if (!definition) continue;
    found.set(name, definition);
    for (const called of called_functions(definition)) names.add(called);
  }
  return found;
}

function read_definition(name: string): BlockDataJson | undefined {
  const id = project_procedures.get_procedure_by_name(name)?.def_id ?? '';
  const { scenes, actors } = open_document().theatre;
  const owner = Object.values({ ...scenes, ...actors }).find(({ block_data_json }) => block_data_json?.blocks[id]);
  return owner && stack_from(id, owner.block_data_json);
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

function note_parts(scripts: BlockDataJson) {
  functions = find_functions(scripts, read_definition);
  const ids = [scripts, ...functions.values()].flatMap((part) => [...collect_referenced_values(part, 'variable')]);
  const { current_entity } = shown();
  variables = [...new Set(ids)]
    .flatMap((id) => open_document().variables[id] ?? [])
    .filter((variable) => variable.is_global || variable.current_entity === current_entity)
    .map((variable) => structuredClone(variable));
}

/** The project's own functions of these names count; the others come along, beside the scripts. */
function with_functions(scripts: BlockDataJson): BlockDataJson {
  const defined = collect_referenced_values(scripts, 'procedures_2_def');
  const is_known = (name: string) => defined.has(name) || project_procedures.get_procedure_by_name(name);
  const missing = find_functions(scripts, (name) => (is_known(name) ? undefined : functions.get(name)));
  const [first] = Object.values(scripts.blocks);
  return [...missing.values()].reduce((all, definition) => {
    const copy = Plyk.json.reset_element_ids(definition);
    for (const block of Object.values(copy.blocks)) if (!block.parent_id && first) block.location = first.location;
    return with_scripts(all, move_beside(copy, all));
  }, scripts);
}

/** Changes the scripts where the project has a variable of the same name, which they use then. */
function add_missing_variables(scripts: BlockDataJson, entity_id: string) {
  const used = collect_referenced_values(scripts, 'variable');
  for (const carried of variables) {
    const present = Object.values(open_document().variables);
    if (!used.has(carried.id) || present.some(({ id }) => id === carried.id)) continue;
    const seen = present.filter(({ is_global, current_entity }) => is_global || current_entity === entity_id);
    const twin = seen.find(({ name, type }) => name === carried.name && type === carried.type);
    if (twin) {
      rename_references_in(scripts, 'variable', (id) => (id === carried.id ? twin.id : id));
      continue;
    }
    const rivals = [...(carried.is_global ? present : seen), ...Object.values(open_document().cloud_variables)];
    const name = make_variable_name_unique(
      carried.name,
      rivals.map((rival) => rival.name),
    );
    project_doc_ops.variable.add_variable({
      ...carried,
      name,
      ...(!carried.is_global && { current_entity: entity_id }),
    });
  }
}

/** Pasted blocks bring along what they need. */
export function register_ws_pre_paste(workspace: WorkspaceSvg) {
  workspace.set_clipboard_hooks({
    copied: note_parts,
    pasted(scripts) {
      const { current_entity, current_scene } = shown();
      const complete = with_functions(scripts);
      add_missing_variables(complete, current_entity);
      return receive_scripts(complete, current_scene);
    },
  });
}
