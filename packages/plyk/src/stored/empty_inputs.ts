/** What stored blocks may ask for beyond what they hold. */
import type { BlockEntry } from './record.ts';

/** Nobody adds so many inputs and fills none of them: data that asks for more would only keep the page busy. */
const MOST_EMPTY_INPUTS = 1000;
const COUNT = /\s(elseif|items)=(["'])(\d+)\2/;

/** How many numbered inputs hold something: `IF7` is the eighth. */
function count_used({ record, children }: BlockEntry) {
  const held = Object.values(children).map((link) => (link.type === 'next' ? '' : link.input_name));
  const places = [...held, ...Object.keys(record.shadows)].map((name) => Number(/\d+$/.exec(name)?.[0] ?? -1) + 1);
  return places.reduce((most, place) => Math.max(most, place), 0);
}

/** Gives, by id, the mutations of the blocks that ask for too many empty inputs, cut down to what each block holds. */
export function cut_mutations(entries: Iterable<[id: string, entry: BlockEntry | undefined]>) {
  const cut = new Map<string, string>();
  let empty = 0;
  for (const [id, entry] of entries) {
    const asked = entry && Number(COUNT.exec(entry.record.mutation)?.[3] ?? 0);
    if (!asked) continue;
    const used = count_used(entry);
    if (asked <= used) continue;
    empty += asked - used;
    if (empty > MOST_EMPTY_INPUTS) cut.set(id, entry.record.mutation.replace(COUNT, ` $1="${used}"`));
  }
  return cut;
}
