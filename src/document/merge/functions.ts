import { apply_ops, changes_between, is_same } from '#coll';
import {
  type BlockDataJson,
  type BlockRecord,
  find_procedures,
  get_free_name,
  is_call,
  is_call_off,
  is_definition,
  name_of,
  type Procedure,
  with_name,
} from '#plyk';
import type { ProjectDocument } from '../project_document.ts';
import { get_entity_reference_fields_of } from '../references/entity_reference_fields.ts';
import { is_chosen } from './names_apart.ts';
import { map_blocks, type Versions } from './references.ts';

export type Functions = {
  functions: Procedure[];
  /** By name. */
  ids: ReadonlyMap<string, string>;
  calls: BlockRecord[];
};

const menus_of = ({ type, fields }: BlockRecord) =>
  get_entity_reference_fields_of('procedure')[type]?.filter((field) => field in fields);

const known = new WeakMap<BlockDataJson, [id: string, block: BlockRecord][]>();

/** The blocks that name functions are few among thousands: they are looked for once. */
function naming_blocks(scripts: BlockDataJson) {
  const naming =
    known.get(scripts) ??
    Object.entries(scripts.blocks).filter(([, block]) => is_definition(block) || is_call(block) || menus_of(block));
  known.set(scripts, naming);
  return naming;
}

export function functions_in({ theatre: { scenes, actors } }: ProjectDocument): Functions {
  const all = [...Object.values(scenes), ...Object.values(actors)].map((one) => find_procedures(one.block_data_json));
  const functions = all.flatMap(({ procedures }) => procedures);
  const ids = new Map(functions.map(({ name, def_id }) => [name, def_id]));
  return { functions, ids, calls: all.flatMap(({ calls }) => calls) };
}

export const map_naming_blocks = (doc: ProjectDocument, change: (block: BlockRecord) => BlockRecord) =>
  map_blocks(doc, change, naming_blocks);

/** Changes what a definition, a call or a menu says. */
export function rename(block: BlockRecord, new_name: (name: string) => string): BlockRecord {
  if (is_definition(block) || is_call(block)) {
    const name = new_name(name_of(block));
    return name === name_of(block) ? block : with_name(block, name);
  }
  const menus = menus_of(block);
  if (!menus) return block;
  const chosen = menus.map((field) => [field, new_name(block.fields[field] ?? '')]);
  return chosen.every(([field = '', name]) => block.fields[field] === name)
    ? block
    : { ...block, fields: { ...block.fields, ...Object.fromEntries(chosen) } };
}

/**
 * Blocks call a function by its name, by which two people may mean different ones. Gives the versions with ids in the place
 * of names, and what puts names back into what they have become. Calls of a function that is gone are off, and keep a name
 * to themselves, so that they never run another by chance.
 */
export function functions_by_id({ base, mine, theirs }: Versions) {
  const [before, own, others] = [functions_in(base), functions_in(mine), functions_in(theirs)];
  /** Of what is the same for everybody, nothing is copied. */
  const is_agreed = (name: string) => [own, others].every(({ ids }) => ids.get(name) === before.ids.get(name));
  const is_settled = (name: string) => before.ids.has(name) && is_agreed(name);
  const key_of = (id: string, name: string) => (is_settled(name) && before.ids.get(name) === id ? name : id);
  const is_all_settled = ({ functions, calls }: Functions) =>
    functions.every(({ def_id, name }) => key_of(def_id, name) === name) &&
    calls.every((call) => is_agreed(name_of(call)));
  if ([before, own, others].every(is_all_settled))
    return { by_id: { base, mine, theirs }, with_names: (doc: ProjectDocument) => doc };
  /** The function of each call. A version that has lost it, or has not got it yet, can't tell: the others can. */
  const called = new Map(
    [others, own, before].flatMap(({ ids, calls }) =>
      calls.flatMap((call): [call_id: string, id: string][] => {
        const id = ids.get(name_of(call));
        return id ? [[call.id, key_of(id, name_of(call))]] : [];
      }),
    ),
  );

  // What is equal stays the same object: thousands of blocks are not compared again.
  const converted = new WeakMap<BlockRecord, BlockRecord>();

  function convert(doc: ProjectDocument, { functions, ids }: Functions) {
    const names = new Map(functions.map(({ def_id, name }) => [key_of(def_id, name), name]));

    const is_here = new Set(functions.map(({ def_id }) => def_id));
    /** Menus follow a function to its next name: none means it by an earlier one. */
    const gone = new Map([...before.ids].filter(([, id]) => !is_here.has(id)));

    /** What a block means by a name: the function that has it there, else the one that the block names elsewhere. */
    function id_of(name: string, block: BlockRecord) {
      if (is_settled(name)) return name;
      const elsewhere = is_call(block) ? called.get(block.id) : gone.get(name);
      const id = ids.get(name) ?? elsewhere ?? `missing ${name}`;
      if (!names.has(id)) names.set(id, name);
      return id;
    }

    const by_id = map_naming_blocks(doc, (block) => {
      const renamed = rename(block, (name) => (is_definition(block) ? key_of(block.id, name) : id_of(name, block)));
      if (renamed === block) return block;
      const changed = is_call(block) && block.disabled ? { ...renamed, disabled: null } : renamed;
      const earlier = converted.get(block);
      if (earlier && is_same(earlier, changed)) return earlier;
      converted.set(block, changed);
      return changed;
    });
    return { by_id, names };
  }
  const [old, me, them] = [convert(base, before), convert(mine, own), convert(theirs, others)];

  function with_names(doc: ProjectDocument): ProjectDocument {
    const functions = new Map(functions_in(doc).functions.map((one) => [one.name, one]));
    const used = new Set(functions.keys());
    map_naming_blocks(doc, (block) =>
      rename(block, (id) => {
        used.add(id);
        return id;
      }),
    );
    const names = settle_names([...used], functions, old.names, me.names, them.names);
    const named = map_naming_blocks(doc, (block) => {
      const renamed = rename(block, (id) => names.get(id) ?? id);
      const is_off = is_call(block) && !is_settled(name_of(block)) && is_call_off(block, functions.get(name_of(block)));
      return is_off ? { ...renamed, disabled: true } : renamed;
    });
    return apply_ops(theirs, changes_between(theirs, named));
  }
  return { by_id: { base: old.by_id, mine: me.by_id, theirs: them.by_id }, with_names };
}

type Names = ReadonlyMap<string, string>;

/** By id. Of two of one name, a function keeps it that is there, and theirs. */
function settle_names(
  ids: string[],
  functions: ReadonlyMap<string, Procedure>,
  before: Names,
  own: Names,
  others: Names,
): Names {
  const wanted = ids.map((id) => {
    const [old, mine, theirs] = [before, own, others].map((names) => names.get(id));
    const is_mine =
      theirs === undefined ||
      (mine !== undefined && mine !== old && (theirs === old || is_chosen(old, mine, theirs, /\d+$/)));
    return { id, name: (is_mine ? mine : theirs) ?? old ?? id, rank: Number(!functions.has(id)) * 2 + Number(is_mine) };
  });
  const names = new Map<string, string>();
  const known = new Set([before, own, others].flatMap((one) => [...one.values()]));
  const taken = new Set<string>();
  for (const { id, name } of wanted.sort((a, b) => a.rank - b.rank)) {
    const free_name = taken.has(name) ? get_free_name(name, known) : name;
    for (const names of [known, taken]) names.add(free_name);
    names.set(id, free_name);
  }
  return names;
}
