import type { Doc, JSONOpList } from 'ot-json1';
import { complete_all, complete_variables, record_defaults as defaults, is_same, value_at } from '#coll';
import type { SharedProject } from './document_shape.ts';

type Records = Record<string, { id: string }>;

const kinds: [path: string[], complete: (records: Records) => Records][] = [
  [['theatre', 'scenes'], (records) => complete_all(records, defaults.scene)],
  [['theatre', 'actors'], (records) => complete_all(records, defaults.actor)],
  [['theatre', 'groups'], (records) => complete_all(records, defaults.group)],
  [['theatre', 'styles'], (records) => complete_all(records, defaults.style)],
  [['audio'], (records) => complete_all(records, defaults.sound)],
  [['variables'], (records) => complete_variables(records as never, defaults.variable)],
];

/** Records never change, they are replaced: each is completed once. */
const known = new WeakSet<object>();

/** Gives the operations after which all records have what editors rely on, as those of a file that opens. */
export const complete_records = (project: SharedProject): JSONOpList[] =>
  kinds.flatMap(([path, complete]) => {
    const stored = Object.entries(value_at(project as unknown as Doc, path) as Records);
    const fresh = stored.filter(([, record]) => !known.has(record));
    const completed = complete(Object.fromEntries(fresh));
    return fresh.flatMap(([id, record]): JSONOpList[] => {
      known.add(record);
      const full = { ...record, ...completed[id] };
      // As a whole: an editor could not show a part of it.
      return is_same(record, full) ? [] : [[...path, id, { r: true, i: full }]];
    });
  });
