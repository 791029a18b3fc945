import { type JSONOpComponent, type JSONOpList, type as json1, type Path } from 'ot-json1';

/** The keys and positions that lead to everything the operation changes. */
export function path_of(op: JSONOpList) {
  const end = op.findIndex((part) => typeof part === 'object');
  return op.slice(0, end) as Path;
}

/** The maps whose keys are ids. The place tells, not the key: other programs write ids of any form. */
const RECORDS_BY_ID = new Set([
  'theatre/scenes',
  'theatre/actors',
  'theatre/groups',
  'theatre/styles',
  'theatre/videos',
  'variables',
  'cloud_variables',
  'audio',
  'broadcasts',
  'matrix',
  'models',
]);

/**
 * The kind of place a path names: ids become ":id", user ids ":uid" and list positions ":d",
 * as in "theatre/actors/:id/styles/:d".
 */
export const format_op_path = (path: Path) =>
  path.map((key, depth) => format_key(key, path.slice(0, depth).join('/'))).join('/');

function format_key(key: string | number, parent: string) {
  if (typeof key === 'number') return ':d';
  if (RECORDS_BY_ID.has(parent)) return ':id';
  return /^\d+$/.test(key) ? ':uid' : key;
}

/** The scene or actor whose scripts the operation changes. */
export const workspace_of = (op: JSONOpList) => (op[3] === 'block_data_json' ? String(op[2]) : undefined);

const change_of = (op: JSONOpList): JSONOpComponent => {
  const change = op.at(-1);
  return typeof change === 'object' && !Array.isArray(change) ? change : {};
};

const WITH_WORK = /^((theatre\/(scenes|actors|styles)|variables)\/:id|midimusic\/:d)$/;

/** Costumes, drawings, the rows of a list, and music. */
const WORK =
  /^(theatre\/(scenes|actors)\/:id\/styles\/:d|theatre\/styles\/:id(\/url)?|variables\/:id\/value|midimusic\/:d\/:d\/data)$/;

/** Whether an operation deletes what the other goes on with: with work in it, or with an actor or a variable of its own. */
export function deletes_work(op: JSONOpList, other: JSONOpList) {
  // Two may change thousands of blocks each: no pair of them is looked at more closely.
  if (workspace_of(op)) return false;
  const { r, i } = change_of(op);
  if (r === undefined || i !== undefined) return false;
  const deleted = path_of(op);
  if (!WITH_WORK.test(format_op_path(deleted))) return false;
  const { i: added } = change_of(other);
  const path = path_of(other);
  const place = format_op_path(path);
  if (added && (place === 'theatre/actors/:id' || place === 'variables/:id')) {
    const { scene, current_entity } = added as { scene?: string; current_entity?: string };
    return (scene ?? current_entity) === deleted.at(-1);
  }
  const is_inside = deleted.every((key, depth) => key === path[depth]);
  return is_inside && (workspace_of(other) !== undefined || (added !== undefined && WORK.test(place)));
}

/** Where the operation adds a record that has an id, or brings it back; not a block. */
function added_record(op: JSONOpList) {
  const path = path_of(op);
  const is_insert = Object.keys(change_of(op)).join() === 'i';
  return is_insert && !workspace_of(op) && format_op_path(path).endsWith('/:id') ? path.join('/') : undefined;
}

/** Whether both add one record: two may each have brought back what a third has deleted, with work of their own in it. */
export function add_the_same(own: JSONOpList[], theirs: JSONOpList[]) {
  const added = new Set(own.map(added_record).filter((place) => place !== undefined));
  return added.size > 0 && theirs.some((op) => added.has(added_record(op) ?? ''));
}

/** The user whose presence record the operation changes. */
export const presence_of = (op: JSONOpList) =>
  op[0] === 'extra' && op[1] === 'user_state' && typeof op[2] === 'string' ? op[2] : undefined;

/** Presence lasts as long as the connection, and so does what users see of each other's view. Nothing of it is stored. */
export const is_lasting = (op: JSONOpList) => op[0] !== 'extra';

const COMPONENT_KEYS = new Set(['p', 'd', 'r', 'i', 'es', 'ena']);

const has_proto_key = (value: unknown): boolean =>
  typeof value === 'object' &&
  value !== null &&
  (Object.hasOwn(value, '__proto__') || Object.values(value).some(has_proto_key));

function is_safe_part(part: JSONOpList[number]): boolean {
  if (typeof part !== 'object') return part !== '__proto__';
  if (Array.isArray(part)) return part.every(is_safe_part);
  return Object.keys(part).every((key) => COMPONENT_KEYS.has(key)) && !has_proto_key(part);
}

/** No place in a document is nearly as deep. Checking a path takes time that grows with the square of its length. */
const MAX_PATH_LENGTH = 100;

function has_short_paths(op: JSONOpList, before = 0): boolean {
  const length = before + op.filter((part) => typeof part !== 'object').length;
  return length <= MAX_PATH_LENGTH && op.every((part) => !Array.isArray(part) || has_short_paths(part, length));
}

/** Whether what a stranger sent is a well-formed operation inside the document that reaches no prototype. */
export function is_safe_op(op: unknown): op is JSONOpList {
  if (!Array.isArray(op) || typeof op[0] !== 'string') return false;
  try {
    if (!has_short_paths(op as JSONOpList)) return false;
    json1.checkValidOp(op);
    return op.every(is_safe_part);
  } catch {
    return false;
  }
}
