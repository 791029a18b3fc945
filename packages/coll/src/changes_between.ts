import type { Doc, JSONOpList, Path } from 'ot-json1';
import { is_id_list, list_changes } from './list_changes.ts';
import { format_op_path } from './op_paths.ts';

type Container = Record<string, unknown>;

export const is_map = (value: unknown): value is Container =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const value_at = (doc: unknown, path: Path) =>
  path.reduce<unknown>((at, key) => (at as Container | undefined)?.[key], doc);

/** Neither the order of keys counts, which tells who was quicker, nor a key without a value, which is never sent. */
export function is_same(a: unknown, b: unknown): boolean {
  if (a === b || !a || !b || typeof a !== 'object' || typeof b !== 'object') return a === b;
  if (Array.isArray(a) !== Array.isArray(b)) return false;
  const [one, other] = [a as Container, b as Container];
  return (
    Object.keys(one).every((key) => is_same(one[key], other[key])) &&
    Object.keys(other).every((key) => other[key] === undefined || Object.hasOwn(one, key))
  );
}

/** Their parts fit only together, as a drawing and its centre, or the rows of a list; and a project has one video. */
const WHOLE = /^(theatre\/videos|variables\/:id\/value|theatre\/styles\/:id|matrix\/:id|models\/:id)$/;

const BY_KEY = /^(|theatre|toolbox|extra|extra\/user_state|midimusic\/:d\/:d)$/;

/** Maps whose keys change one by one: those of records, a record with its fields, and all of its scripts. */
export function changes_by_key(path: Path) {
  if (path[3] === 'block_data_json') return true;
  const place = format_op_path(path);
  if (BY_KEY.test(place)) return true;
  return !WHOLE.test(place) && (place.endsWith(':id') || format_op_path([...path, 'id']).endsWith(':id'));
}

const is_in_list = (op: JSONOpList) => op.some((part) => typeof part === 'number' || Array.isArray(part));

/** An actor needs its images, and a list the records that it names. */
const rank = (op: JSONOpList) => (op[1] === 'styles' ? 0 : is_in_list(op) ? 2 : 1);

/**
 * The operations that lead from one state of a shared document, or of what is at a path, to a later one, as small as
 * co-editors make them.
 */
export const changes_between = (before: unknown, now: unknown, path: Path = []) =>
  find_changes(before, now, path).sort((a, b) => rank(a) - rank(b));

/** Of thousands, most are the very same. */
const changed_keys = (before: Container, now: Container) => [
  ...Object.keys(before).filter((key) => before[key] !== now[key]),
  ...Object.keys(now).filter((key) => !Object.hasOwn(before, key)),
];

/** Ids may be any words, "constructor" among them. */
const own_value = (map: Container, key: string) => (Object.hasOwn(map, key) ? map[key] : undefined);

function find_changes(before: unknown, now: unknown, path: Path): JSONOpList[] {
  if (before === now) return [];
  if (is_map(before) && is_map(now) && changes_by_key(path))
    return changed_keys(before, now).flatMap((key) =>
      find_changes(own_value(before, key), own_value(now, key), [...path, key]),
    );
  if (is_same(before, now)) return [];
  if (WHOLE.test(format_op_path(path))) return [replacement(path, before, now)];
  if (is_id_list(before) && is_id_list(now)) return list_changes(path, before, now);
  if (is_record_list(before) && is_record_list(now)) return record_list_changes(path, before, now);
  if (before === undefined && is_map(now) && is_id_list(now.group_order))
    // The stage stacks actors as they enter the order of a scene that it has.
    return [
      replacement(path, before, { ...now, group_order: [] }),
      ...list_changes([...path, 'group_order'], [], now.group_order),
    ];
  return [replacement(path, before, now)];
}

/** Each with its id before it, as pieces of music are kept. */
type RecordList = [id: string, record: Container][];

const ids_of = (list: RecordList) => list.map(([id]) => id);

export const is_record_list = (value: unknown): value is RecordList =>
  Array.isArray(value) &&
  value.every((entry) => Array.isArray(entry) && entry.length === 2 && is_map(entry[1])) &&
  is_id_list(ids_of(value as RecordList));

function record_list_changes(path: Path, before: RecordList, now: RecordList): JSONOpList[] {
  const [old_records, records] = [new Map(before), new Map(now)];
  const edits = now.flatMap(([id, record], index) => {
    const old = old_records.get(id);
    return old ? find_changes(old, record, [...path, index, 1]) : [];
  });
  return [...list_changes(path, ids_of(before), ids_of(now), (id) => [id, records.get(id)] as Doc), ...edits];
}

/** Of a group, editors want to know what stood there. */
const replacement = (path: Path, before: unknown, now: unknown): JSONOpList => [
  ...path,
  {
    ...(before !== undefined && { r: path[1] === 'groups' ? (before as Doc) : true }),
    ...(now !== undefined && { i: now as Doc }),
  },
];
