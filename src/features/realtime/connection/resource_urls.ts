import type { Doc, JSONOpComponent, JSONOpList } from 'ot-json1';

/** By id, for an image or a sound. */
export type ResourceUrls = Map<string, { url: string; cdn_url: string }>;

const is_component = (part: JSONOpList[number] | undefined): part is JSONOpComponent =>
  typeof part === 'object' && !Array.isArray(part);

/** Tells of an operation that writes the record of an image or a sound which one it is. */
export function written_resource(op: JSONOpList) {
  const [kind, id, change] = op[0] === 'theatre' ? op.slice(1) : op;
  const is_record = (kind === 'styles' || kind === 'audio') && is_component(change) && change.i !== undefined;
  return is_record ? String(id) : undefined;
}

export function with_urls(op: JSONOpList, urls: ResourceUrls): JSONOpList {
  const id = written_resource(op);
  const found = id === undefined ? undefined : urls.get(id);
  const change = op.at(-1) as JSONOpComponent;
  return found ? [...op.slice(0, -1), { ...change, i: { ...(change.i as object), ...found } as Doc }] : op;
}
