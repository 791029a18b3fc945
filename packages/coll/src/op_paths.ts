import { type JSONOpList, type as json1, type Path } from 'ot-json1';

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

/** The scene or actor that the operation deletes. */
export function deleted_entity([part, kind, id, change]: JSONOpList) {
  const is_removal = typeof change === 'object' && 'r' in change && !('i' in change);
  return part === 'theatre' && (kind === 'actors' || kind === 'scenes') && is_removal ? String(id) : undefined;
}

/** The scene or actor with which the operation goes on: with its scripts, or with an actor that is new in the scene. */
export function resumed_entity(op: JSONOpList) {
  const [part, kind, , change] = op;
  const is_new_actor = part === 'theatre' && kind === 'actors' && typeof change === 'object' && 'i' in change;
  return is_new_actor ? String((change.i as { scene?: string }).scene) : workspace_of(op);
}

/** Where the operation adds a record that has an id, or brings it back; not a block. */
export function added_record(op: JSONOpList) {
  const path = path_of(op);
  const is_insert = Object.keys(op.at(-1) ?? {}).join() === 'i';
  return is_insert && !workspace_of(op) && format_op_path(path).endsWith('/:id') ? path.join('/') : undefined;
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

/** Whether what a stranger sent is a well-formed operation inside the document that reaches no prototype. */
export function is_safe_op(op: unknown): op is JSONOpList {
  if (!Array.isArray(op) || typeof op[0] !== 'string') return false;
  try {
    json1.checkValidOp(op);
    return op.every(is_safe_part);
  } catch {
    return false;
  }
}
