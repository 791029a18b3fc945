import { is_id_list, merge_lists } from './list_changes.ts';

type Items = unknown[];

/** Whoever makes 2, 3, 4 of 1, 2, 3 may have typed all of it. In longer lists, a row was rather removed and one added. */
const WRITE = 2;
const ADD_OR_REMOVE = 3;

/** Items are looked for so many rows away, which is quick in a list of thousands, too. */
const REACH = 30;

/** What each row has become in the fewest steps, with what was added behind it. Before it, what was added at the top. */
function find_rows(base: Items, now: Items): Items[] {
  const [old, texts] = [base.map(String), now.map(String)];
  const longer_by = now.length - base.length;
  const lowest = Math.min(longer_by, 0) - REACH;
  const steps = base.concat(0).map(() => new Float64Array(Math.abs(longer_by) + 2 * REACH + 1).fill(Infinity));
  const steps_from = (row: number, place: number) => steps[row]?.[place - row - lowest] ?? Infinity;
  const with_written = (row: number, place: number) =>
    steps_from(row + 1, place + 1) + (old[row] === texts[place] ? 0 : WRITE);
  const with_removed = (row: number, place: number) => steps_from(row + 1, place) + ADD_OR_REMOVE;
  const with_added = (row: number, place: number) => steps_from(row, place + 1) + ADD_OR_REMOVE;
  for (const [row, counts] of [...steps.entries()].reverse())
    for (let shift = counts.length - 1; shift >= 0; shift--) {
      const place = row + lowest + shift;
      if (row === base.length && place === now.length) counts[shift] = 0;
      else if (place >= 0 && place <= now.length)
        counts[shift] = Math.min(with_written(row, place), with_removed(row, place), with_added(row, place));
    }

  const parts: Items[] = [[]];
  for (let row = 0, place = 0; row < base.length || place < now.length; ) {
    const count = steps_from(row, place);
    const is_written = count === with_written(row, place);
    if (is_written || count === with_removed(row, place)) {
      parts.push(is_written ? [now[place++]] : []);
      row++;
    } else parts.at(-1)?.push(now[place++]);
  }
  return parts;
}

/** Each item with the number of those before it that are alike: a name of its own. */
function by_name(items: Items) {
  const counts = new Map<string, number>();
  return new Map(
    items.map((item) => {
      const count = counts.get(String(item)) ?? 0;
      counts.set(String(item), count + 1);
      return [`${count} ${item}`, item];
    }),
  );
}

/** What two have made of one row: what both have written stands there once. */
function merge_row(base: Items, mine: Items, theirs: Items) {
  const [old, own, others] = [by_name(base), by_name(mine), by_name(theirs)];
  const items = new Map([...own, ...others]);
  return merge_lists([...old.keys()], [...others.keys()], [...own.keys()]).map((name) => items.get(name));
}

/** What two people have made of one list at the same time, row by row. Neither loses an item that they have written. */
export function merge_items(base: Items, mine: Items, theirs: Items): Items {
  const [own, others] = [find_rows(base, mine), find_rows(base, theirs)];
  const merged = own.flatMap((part, row) => merge_row(base.slice(Math.max(row - 1, 0), row), part, others[row] ?? []));
  // Where all differ, what stands there twice was moved by both, or added in two places. With no row more or less than
  // before, both have written it.
  const has_doubles = [base, mine, theirs].some((items) => !is_id_list(items.map(String)));
  const has_same_rows = [mine, theirs, merged].every(({ length }) => length === base.length);
  return has_doubles || has_same_rows ? merged : [...new Map(merged.map((item) => [String(item), item])).values()];
}
