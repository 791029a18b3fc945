import { type BlockDataJson, type BlockRecord, get_free_name, is_call, is_definition, name_of, with_name } from '#plyk';
import type { ProjectDocument } from '../project_document.ts';
import { get_entity_reference_fields_of } from '../references/entity_reference_fields.ts';
import { map_blocks, type Versions } from './references.ts';

/** By the id of their definition, the names of functions. */
type Functions = ReadonlyMap<string, string>;

const known = new WeakMap<BlockDataJson, [id: string, name: string][]>();

function functions_of(scripts: BlockDataJson) {
  const earlier = known.get(scripts);
  if (earlier) return earlier;
  const found = Object.values(scripts.blocks).flatMap((block): [string, string][] =>
    is_definition(block) ? [[block.id, name_of(block)]] : [],
  );
  known.set(scripts, found);
  return found;
}

const functions_in = ({ theatre: { scenes, actors } }: ProjectDocument): Functions =>
  new Map(
    [...Object.values(scenes), ...Object.values(actors)].flatMap(({ block_data_json }) =>
      functions_of(block_data_json),
    ),
  );

export const function_ids_in = (doc: ProjectDocument): ReadonlySet<string> => new Set(functions_in(doc).keys());

/** Those that neither of the two has deleted. */
export function find_left_functions({ base, mine, theirs }: Versions): ReadonlySet<string> {
  const [before, own, others] = [functions_in(base), functions_in(mine), functions_in(theirs)];
  return new Set([...own.keys(), ...others.keys()].filter((id) => !before.has(id) || (own.has(id) && others.has(id))));
}

const called_names_in = ({ theatre: { scenes, actors } }: ProjectDocument) =>
  [...Object.values(scenes), ...Object.values(actors)].flatMap(({ block_data_json }) =>
    Object.values(block_data_json.blocks).flatMap((block) => (is_call(block) ? name_of(block) : [])),
  );

const by_name = (functions: Functions) => [...functions].map(([id, name]): [string, string] => [name, id]);

/** The names that functions are to have, also for their last calls. Of two new ones of one name, theirs keeps it. */
function settle_names(before: Functions, own: Functions, others: Functions, find_called: () => string[]): Functions {
  const names = new Map<string, string>();
  const given: [id: string, name: string][] = [];
  for (const id of new Set([...others.keys(), ...own.keys()])) {
    const [old, mine, theirs] = [before, own, others].map((functions) => functions.get(id));
    if (mine === undefined || (theirs !== undefined && (mine === old || theirs !== old))) names.set(id, theirs ?? '');
    else given.push([id, mine]);
  }
  const taken = new Set(names.values());
  for (const [id, name] of given) {
    // Calls that a deleted function has left are not to run another by chance.
    const free_name = taken.has(name) ? get_free_name(name, new Set([...taken, ...find_called()])) : name;
    taken.add(free_name);
    names.set(id, free_name);
  }
  return names;
}

/**
 * Blocks call a function by its name. Gives each function that is `left` one name in all versions, with its calls, so that
 * these run what their author meant. Calls of the others are off, as a deletion leaves them.
 */
export function follow_functions(versions: Versions, left: ReadonlySet<string>): Versions {
  const { base, mine, theirs } = versions;
  const [before, own, others] = [functions_in(base), functions_in(mine), functions_in(theirs)];
  const find_called = () => [base, mine, theirs].flatMap(called_names_in);
  const names = settle_names(before, own, others, find_called);
  const is_settled = (functions: Functions) =>
    functions.size === names.size && [...functions].every(([id, name]) => left.has(id) && names.get(id) === name);
  if ([before, own, others].every(is_settled)) return versions;
  const menus = get_entity_reference_fields_of('procedure');

  function follow(doc: ProjectDocument, functions: Functions) {
    // A call may come before its function, and stays when that is deleted: then it means the one that others know.
    const elsewhere = [own, others, before].flatMap(by_name);
    // Two may have one name for a moment. Whoever renames one of them renames its calls, too: the rest are of the other.
    const is_kept = ([name, id]: [string, string]) => names.get(id) === name;
    const here = by_name(functions);
    const called = new Map([...elsewhere, ...here.filter((one) => !is_kept(one)), ...here.filter(is_kept)]);
    const new_name = (name: string) => names.get(called.get(name) ?? '') ?? name;
    return map_blocks(doc, (block): BlockRecord => {
      const name = name_of(block);
      if (is_definition(block)) {
        const settled = names.get(block.id) ?? name;
        return settled === name ? block : with_name(block, settled);
      }
      if (is_call(block)) {
        const id = called.get(name);
        if (id === undefined) return block;
        const named = new_name(name) === name ? block : with_name(block, new_name(name));
        if (!left.has(id)) return { ...named, disabled: true };
        // Whoever has deleted it has switched its calls off.
        return functions.has(id) ? named : { ...named, disabled: null };
      }
      const menu = menus[block.type]?.find((field) => new_name(block.fields[field] ?? '') !== block.fields[field]);
      if (!menu) return block;
      return { ...block, fields: { ...block.fields, [menu]: new_name(block.fields[menu] ?? '') } };
    });
  }
  return { base: follow(base, before), mine: follow(mine, own), theirs: follow(theirs, others) };
}
