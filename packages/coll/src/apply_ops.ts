import { type Doc, type JSONOp, type JSONOpComponent, type JSONOpList, type as json1 } from 'ot-json1';

type Container = Record<string, unknown>;

/**
 * The document after a list of operations; the one given stays as it is.
 *
 * json1 copies a map for every key that it changes, which takes minutes when a script of thousands of blocks comes or
 * goes. Here plain operations of one list share one copy of each map.
 */
export function apply_ops<T>(doc: T, ops: (JSONOp | undefined)[]): T {
  let changed = doc as Doc;
  /** Made for this list: nobody else holds them. */
  const copies = new Set<unknown>();
  for (const op of ops) {
    if (!op) continue;
    const plain = read_plain_ops(op);
    if (plain?.every((part) => has_place(changed, part))) {
      changed = own_copy(changed, copies) as Doc;
      for (const part of plain) set_value(changed as Container, part, copies);
    } else {
      changed = json1.apply(changed, op) as Doc;
      copies.clear();
    }
  }
  return changed as T;
}

type PlainOp = { keys: string[]; key: string; component: JSONOpComponent };

const is_key = (part: unknown): part is string => typeof part === 'string' && part !== '__proto__';

/** The parts of an operation that inserts, removes and replaces values of maps, and does nothing else. */
function read_plain_ops(op: JSONOpList, above: string[] = []): PlainOp[] | undefined {
  const keys = [...above];
  const found: PlainOp[] = [];
  for (const [index, part] of op.entries()) {
    if (is_key(part)) {
      keys.push(part);
    } else if (Array.isArray(part)) {
      const inner = read_plain_ops(part, keys);
      if (!inner) return undefined;
      for (const plain of inner) found.push(plain);
    } else {
      const key = keys.pop();
      if (key === undefined || index !== op.length - 1 || !is_plain(part)) return undefined;
      found.push({ keys, key, component: part });
    }
  }
  return found;
}

const is_plain = (component: JSONOpList[number]): component is JSONOpComponent =>
  typeof component === 'object' && Object.keys(component).every((part) => part === 'r' || part === 'i');

const is_map = (value: unknown): value is Container =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Anything that does not fit is left to json1, which says what is wrong. */
function has_place(doc: unknown, { keys, key, component }: PlainOp): boolean {
  let at = doc;
  for (const part of keys) at = is_map(at) && Object.hasOwn(at, part) ? at[part] : undefined;
  return is_map(at) && Object.hasOwn(at, key) === (component.r !== undefined);
}

function own_copy(value: unknown, copies: Set<unknown>): unknown {
  if (copies.has(value)) return value;
  const copy = { ...(value as Container) };
  copies.add(copy);
  return copy;
}

function set_value(doc: Container, { keys, key, component }: PlainOp, copies: Set<unknown>) {
  let at = doc;
  for (const part of keys) {
    const copy = own_copy(at[part], copies) as Container;
    at[part] = copy;
    at = copy;
  }
  if (component.i === undefined) delete at[key];
  else at[key] = component.i;
}
