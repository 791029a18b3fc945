/** Ids that are the same at every build, so that a file changes only where its source does. */
import { createHash } from 'node:crypto';
import { v5 } from 'uuid';
import type { BlockDataJson } from '#plyk';

export const uuid_of = (...path: string[]) => v5(path.join('/'), v5.URL);

const block_id_of = (seed: string) =>
  createHash('sha512').update(seed).digest('base64').replace(/\W/g, '').slice(0, 20);

/** Replaces the random ids of blocks, hidden shadows and notes; those that the source has `given` stay. */
export function with_stable_ids(data: BlockDataJson, seed: string, given: string): BlockDataJson {
  const text = JSON.stringify(data);
  const found = [...text.matchAll(/(?:"id":"| id=(?:'|\\"))(\w{20})\b/g)].map(([, id = '']) => id);
  const random = [...new Set(found)].filter((id) => !given.includes(id));
  const stable = new Map(random.map((id, index) => [id, block_id_of(`${seed}/${index}`)]));
  return JSON.parse(text.replace(/\b\w{20}\b/g, (id) => stable.get(id) ?? id));
}
