import type { JSONOpList } from 'ot-json1';
import { value_at } from '#coll';
import { get_free_name } from '#plyk';
import { unique_dash_name } from '../naming/dash_unique_names.ts';
import { unique_numbered_name, unique_numbered_name_capped } from '../naming/unique_names.ts';
import type { ProjectDocument } from '../project_document.ts';
import type { DocPath } from '../store/doc_op.ts';

type Named = Record<string, string>;
type Kind = { path: DocPath; field: string; make_unique(name: string, taken: string[]): string };

const as_items = (names: string[]) => names.map((name) => ({ name }));
const numbered = (name: string, taken: string[]) => unique_numbered_name(as_items(taken), name);
const numbered_capped = (name: string, taken: string[]) => unique_numbered_name_capped(as_items(taken), name);

/** Of "Cat(1)" and "song-1". Whoever makes "level 2" of "level 1" has chosen that. */
const NUMBER = /(\(\d+\)|-\d+)$/;

/** Whether the user has chosen a new name, and theirs has only got a number, which keeps it apart from another. */
export function is_chosen(old: unknown, mine: unknown, theirs: unknown, number = NUMBER) {
  const [before, own, others] = [old, mine, theirs].map((name) => String(name).replace(number, ''));
  return others === before && own !== before;
}

/** What menus offer by name. Variables also keep their places on the stage apart, and do both themselves. */
const kinds: Kind[] = [
  { path: ['theatre', 'actors'], field: 'name', make_unique: numbered },
  { path: ['theatre', 'groups'], field: 'name', make_unique: numbered },
  { path: ['theatre', 'scenes'], field: 'name', make_unique: numbered },
  { path: ['theatre', 'scenes'], field: 'screen_name', make_unique: numbered_capped },
  { path: ['audio'], field: 'name', make_unique: numbered_capped },
  { path: ['midimusic'], field: 'name', make_unique: unique_dash_name },
  { path: ['models'], field: 'name', make_unique: (name, taken) => get_free_name(name, new Set(taken)) },
];

/** By id, each with the place of its name. */
function names_in(doc: ProjectDocument, { path, field }: Kind) {
  // Works that have long been co-edited may lack one.
  const records = (value_at(doc, path) ?? {}) as Record<string, Named> | [id: string, record: Named][];
  const entries = Array.isArray(records)
    ? records.map(([id, record], index) => [id, record, [index, 1]] as const)
    : Object.entries(records).map(([id, record]) => [id, record, [id]] as const);
  return new Map(entries.map(([id, record, place]) => [id, { name: record[field], path: [...path, ...place, field] }]));
}

/**
 * Several people may give things of a kind the same name at the same moment. Gives new ones for those that this user has
 * given: `base` is without the own edits, `mine` with them, and `joined` has those of the others, too.
 */
export const names_apart = (base: ProjectDocument, mine: ProjectDocument, joined: ProjectDocument): JSONOpList[] =>
  kinds.flatMap((kind) => {
    if (value_at(base, kind.path) === value_at(mine, kind.path)) return [];
    const before = names_in(base, kind);
    const own = names_in(mine, kind);
    const all = names_in(joined, kind);
    const theirs = new Set([...all].flatMap(([id, { name }]) => (own.get(id)?.name === name ? [] : name)));
    const taken = [...all.values()].flatMap(({ name }) => name ?? []);
    return [...own].flatMap(([id, { name }]) => {
      const place = all.get(id);
      if (!name || !theirs.has(name) || name !== place?.name || name === before.get(id)?.name) return [];
      const free_name = kind.make_unique(name, taken);
      taken.push(free_name);
      return [[...place.path, { r: name, i: free_name }]];
    });
  });
