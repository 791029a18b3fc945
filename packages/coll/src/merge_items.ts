import { is_id_list } from './list_changes.ts';

type Items = unknown[];

/** Whoever makes 2, 3, 4 of 1, 2, 3 may have typed all of it. In longer lists, a row was rather removed and one added. */
const WRITE = 2;
const ADD_OR_REMOVE = 3;

/** So many rows may be typed anew. Whoever changes more of them, and most, has pasted or sorted the list. */
const TYPED = 5;

/** So many rows away an item is looked for. */
const REACH = 200;
/** Whatever leads further away takes as many steps. */
const TOO_MANY = (REACH + 1) * ADD_OR_REMOVE;

/**
 * What each row has become in the fewest steps, with what was added behind it. Before it, what was added at the top.
 * Nothing when the rows cannot be told any more.
 */
function follow_rows(base: Items, now: Items): Items[] | undefined {
  const [old, texts] = [base.map(String), now.map(String)];
  const steps = base.map(() => new Uint16Array(2 * REACH + 1).fill(TOO_MANY));
  function steps_from(row: number, place: number) {
    const [rows_left, items_left] = [base.length - row, now.length - place];
    if (rows_left < 0 || items_left < 0) return TOO_MANY;
    if (rows_left === 0 || items_left === 0) return (rows_left + items_left) * ADD_OR_REMOVE;
    return steps[row]?.[place - row + REACH] ?? TOO_MANY;
  }
  const with_written = (row: number, place: number) =>
    steps_from(row + 1, place + 1) + (old[row] === texts[place] ? 0 : WRITE);
  const with_removed = (row: number, place: number) => steps_from(row + 1, place) + ADD_OR_REMOVE;
  const with_added = (row: number, place: number) => steps_from(row, place + 1) + ADD_OR_REMOVE;
  for (const [row, counts] of [...steps.entries()].reverse())
    for (let place = Math.min(row + REACH, now.length - 1); place >= Math.max(row - REACH, 0); place--)
      counts[place - row + REACH] = Math.min(
        with_written(row, place),
        with_removed(row, place),
        with_added(row, place),
        TOO_MANY,
      );
  if (steps_from(0, 0) >= TOO_MANY) return undefined;

  const parts: Items[] = [[]];
  let changed = 0;
  for (let row = 0, place = 0; row < base.length || place < now.length; ) {
    const count = steps_from(row, place);
    const is_written = count === with_written(row, place);
    if (is_written || count === with_removed(row, place)) {
      if (!is_written || old[row] !== texts[place]) changed++;
      parts.push(is_written ? [now[place++]] : []);
      row++;
    } else parts.at(-1)?.push(now[place++]);
  }
  return changed > Math.max(TYPED, base.length / 2) ? undefined : parts;
}

/** The same for a whole list, in which many rows may have been added or removed at one place. */
function find_rows(base: Items, now: Items): Items[] {
  const is_alike = (row: number, place: number) => String(base.at(row)) === String(now.at(place));
  const shorter = Math.min(base.length, now.length);
  let start = 0;
  while (start < shorter && is_alike(start, start)) start++;
  let end = 0;
  while (end < shorter - start && is_alike(-1 - end, -1 - end)) end++;
  const [old, items] = [base.slice(start, base.length - end), now.slice(start, now.length - end)];
  // What was pasted or sorted stays together, also beside what the other has written in the old rows.
  const [first = [], ...rest] = follow_rows(old, items) ?? [items, ...old.map(() => [])];
  const parts = [[], ...base.map((item) => [item])];
  return [...parts.slice(0, start), [...(parts[start] ?? []), ...first], ...rest, ...parts.slice(parts.length - end)];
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
  const left = [...others].filter(([name]) => own.has(name) || !old.has(name));
  const added = [...own].filter(([name]) => !others.has(name) && !old.has(name));
  return [...left, ...added].map(([, item]) => item);
}

const is_same = (a: Items, b: Items) =>
  a.length === b.length && a.every((item, row) => String(item) === String(b[row]));

/** What two people have made of one list at the same time, row by row. Neither loses an item that they have written. */
export function merge_items(base: Items, mine: Items, theirs: Items): Items {
  if (is_same(base, theirs)) return mine;
  if (is_same(base, mine)) return theirs;
  const [own, others] = [find_rows(base, mine), find_rows(base, theirs)];
  const merged = own.flatMap((part, row) => merge_row(base.slice(Math.max(row - 1, 0), row), part, others[row] ?? []));
  // Where nobody has an item twice, one that stands there twice has moved. Not if each row has only been written over.
  const are_known = [base, mine, theirs].every((items) => is_id_list(items.map(String)));
  const are_written = [mine, theirs, merged].every(({ length }) => length === base.length);
  return are_known && !are_written ? [...new Map(merged.map((item) => [String(item), item])).values()] : merged;
}
