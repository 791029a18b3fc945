/** What two people have made of functions, while their edits become one. */
import { is_same, map_scripts, scripts_in } from '#coll';
import { type Functions, functions_in, index_functions, type Procedure, with_functions, with_own_names } from '#plyk';
import type { ProjectDocument } from '../project_document.ts';
import { with_new_ids } from '../references/block_data_references.ts';
import { is_chosen } from './names_apart.ts';
import { map_blocks, type Versions } from './references.ts';

const functions_of = (doc: ProjectDocument) => functions_in(scripts_in(doc));

/** A function as it will be: of what both have changed, theirs stays. */
function join(base?: Procedure, mine?: Procedure, theirs?: Procedure): Procedure | undefined {
  if (!base) return theirs ?? mine;
  if (!mine || !theirs) {
    const left = mine ?? theirs;
    // Whoever deleted it may have known a later state, which its calls still show.
    return is_same(left, base) ? undefined : left;
  }
  const is_my_name = theirs.name === base.name || is_chosen(base.name, mine.name, theirs.name, /\d+$/);
  const { name } = is_my_name ? mine : theirs;
  const stands_for = [...new Set([mine, theirs].flatMap((one) => (one.name === name ? one.stands_for : [])))];
  const { param_names } = is_same(base.param_names, theirs.param_names) ? mine : theirs;
  const { return_count } = base.return_count === theirs.return_count ? mine : theirs;
  const { disabled } = base.disabled === theirs.disabled ? mine : theirs;
  return { ...theirs, name, stands_for, param_names, return_count, disabled };
}

/** The project with these functions, as far as it has them, and with calls and menus that follow them. */
function follow(doc: ProjectDocument, functions: Functions, before: Functions['defined'] = new Map()) {
  const here = functions_of(doc);
  // A menu may name a function that is gone here by the name that it had.
  const gone = [...before.values()].filter(({ def_id }) => !here.defined.has(def_id));
  const new_names = new Map(
    [...gone, ...here.defined.values()].map(({ def_id, name }) => [name, functions.by_id.get(def_id)?.name ?? name]),
  );
  const is_renamed = [...new_names].some(([name, new_name]) => name !== new_name);
  const new_name = (name: string) => new_names.get(name) ?? name;
  const named = is_renamed ? map_blocks(doc, (block) => with_new_ids(block, 'procedure', new_name)) : doc;
  return map_scripts(named, (scripts) => with_functions(scripts, functions, here));
}

/**
 * Gives all versions the same functions, as these will be: nobody has worked on a script because a function that it calls
 * has changed. `settle` does the same with what has become of them.
 */
export function with_same_functions(versions: Versions) {
  const { base, mine, theirs } = versions;
  const [old, own, others] = [functions_of(base).defined, functions_of(mine).defined, functions_of(theirs).defined];
  const joined = [...new Set([...others.keys(), ...own.keys()])].flatMap(
    (id) => join(old.get(id), own.get(id), others.get(id)) ?? [],
  );
  const is_mine = ({ def_id, name }: Procedure) => Number(others.get(def_id)?.name !== name);
  const is_deleted = ({ def_id }: Procedure) => old.has(def_id) && !(own.has(def_id) && others.has(def_id));
  const functions = index_functions(with_own_names(joined, (one) => (is_deleted(one) ? 2 : is_mine(one))));
  const names = new Map(joined.map(({ def_id, name }) => [def_id, name]));
  return {
    agreed: {
      base: follow(base, functions, old),
      mine: follow(mine, functions, old),
      theirs: follow(theirs, functions, old),
    },
    settle(doc: ProjectDocument) {
      // One that comes back may have its name again.
      const left = [...functions_of(doc).defined.values()];
      const named = left.map((one) => ({ ...one, name: names.get(one.def_id) ?? one.name }));
      return follow(doc, index_functions(with_own_names(named, is_mine)));
    },
  };
}
