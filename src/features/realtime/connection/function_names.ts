import type { JSONOpList } from 'ot-json1';
import { changes_between } from '#coll';
import type { ProjectDocument } from '#document/project_document.ts';
import {
  type BlockDataJson,
  type BlockRecord,
  CALL_TYPES,
  get_free_name,
  PROCEDURE_BLOCK_FIELD_NAMES,
  PROCEDURE_BLOCK_TYPES,
  rename_procedures,
} from '#plyk';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;

type Entities = Pick<ProjectDocument, 'theatre'>;
/** The last state that both had, and what has become of it. */
export type Versions = { base: Entities; mine: Entities; theirs: Entities };

/** By the id of their definition. A record that the service has refused may be anything. */
const functions_in = ({ theatre: { scenes, actors } }: Entities) =>
  new Map(
    Object.values({ ...scenes, ...actors })
      .flatMap(({ block_data_json }) => Object.values(block_data_json?.blocks ?? {}))
      .filter(({ type }) => type === PROCEDURE_BLOCK_TYPES.DEF)
      .map(({ id, fields }) => [id, fields[PROCEDURE_NAME] ?? '']),
  );

/** The scripts with all calls of these functions off, as a deletion leaves them. */
export function without_calls(scripts: BlockDataJson, names: ReadonlySet<string>): BlockDataJson {
  const calls = Object.entries(scripts.blocks).filter(
    ([, { type, fields }]) => CALL_TYPES.includes(type) && names.has(fields[PROCEDURE_NAME] ?? ''),
  );
  if (calls.length === 0) return scripts;
  const off = calls.map(([id, call]): [string, BlockRecord] => [id, { ...call, disabled: true }]);
  return { ...scripts, blocks: { ...scripts.blocks, ...Object.fromEntries(off) } };
}

/** The names of functions that co-editors have deleted, and that nobody has given to another since. */
export function lost_functions({ base, mine, theirs }: Versions): Set<string> {
  const before = functions_in(base);
  const left = functions_in(theirs);
  const added = [...functions_in(mine)].flatMap(([id, name]) => (before.has(id) ? [] : name));
  const used = new Set([...left.values(), ...added]);
  return new Set([...before].flatMap(([id, name]) => (left.has(id) || used.has(name) ? [] : name)));
}

/** The own functions whose names co-editors have given to others meanwhile, and free ones for them. */
function find_new_names({ base, mine, theirs }: Versions) {
  const before = functions_in(base);
  const is_new = ([id, name]: [id: string, name: string]) => before.get(id) !== name;
  const own = functions_in(mine);
  const others = functions_in(theirs);
  const their_names = new Map([...others].filter(is_new).map(([id, name]) => [name, id]));
  const taken = new Set([...own.values(), ...others.values()]);
  const new_names = new Map<string, string>();
  for (const [id, name] of [...own].filter(is_new)) {
    if ((their_names.get(name) ?? id) === id) continue;
    const free_name = get_free_name(name, taken);
    taken.add(free_name);
    new_names.set(name, free_name);
  }
  return new_names;
}

/**
 * Calls name their function, and a new one is called like every other new one. Gives what is to be done to the own
 * scripts before they meet those of the others: each calls what its author has made, and nothing that is gone.
 */
export function adapt_calls(versions: Versions, lost: ReadonlySet<string>): JSONOpList[] {
  const { base, mine } = versions;
  const new_names = find_new_names(versions);
  if (new_names.size + lost.size === 0) return [];
  return (['scenes', 'actors'] as const).flatMap((kind) =>
    Object.entries(mine.theatre[kind])
      .filter(([id, { block_data_json }]) => base.theatre[kind][id]?.block_data_json !== block_data_json)
      .flatMap(([id, { block_data_json }]) => {
        const adapted = without_calls(rename_procedures(block_data_json, new_names), lost);
        return changes_between(block_data_json, adapted, ['theatre', kind, id, 'block_data_json']);
      }),
  );
}
