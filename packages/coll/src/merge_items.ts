import { merge_lists } from './list_changes.ts';

type Items = unknown[];

const is_alike = (a: unknown, b: unknown) => String(a) === String(b);

/** The part of a list that is another one now, before and after. */
function find_change(base: Items, now: Items) {
  const shorter = Math.min(base.length, now.length);
  let start = 0;
  while (start < shorter && is_alike(base[start], now[start])) start++;
  let kept = 0;
  while (kept < shorter - start && is_alike(base.at(-1 - kept), now.at(-1 - kept))) kept++;
  return { start, end: base.length - kept, items: now.slice(start, now.length - kept) };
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

/** Two may have written the same in one place, or brought the same back: it stands there once. */
function without_written(items: Items, written: Items) {
  const names = by_name(written);
  return [...by_name(items)].flatMap(([name, item]) => (names.has(name) ? [] : [item]));
}

/** Whether items stand in other rows now. Where some are alike, nobody can tell. */
function have_moved(base: Items, now: Items) {
  if (now.length !== base.length) return true;
  const rows = new Map(base.map((item, row) => [String(item), row]));
  const is_elsewhere = (item: unknown) => {
    const row = rows.get(String(item));
    return row !== undefined && !is_alike(now[row], item);
  };
  return rows.size === base.length && now.some(is_elsewhere);
}

/** What two people have made of one list at the same time. Neither loses an item that they have written. */
export function merge_items(base: Items, mine: Items, theirs: Items): Items {
  const [own, other] = [find_change(base, mine), find_change(base, theirs)];
  if (other.end <= own.start || own.end <= other.start) {
    const [first, second] = other.end <= own.start ? [other, own] : [own, other];
    if (own.start === other.start) own.items = without_written(own.items, other.items);
    else if (first.end === second.start && second.start === second.end) {
      // Whoever has also written further up has it behind the same item.
      const place = first.items.findLastIndex((item) => is_alike(item, base[second.start - 1]));
      const behind = place < 0 ? [] : first.items.slice(place + 1);
      second.items = without_written(second.items, without_written(behind, base.slice(first.start, first.end)));
    }
    return [
      ...base.slice(0, first.start),
      ...first.items,
      ...base.slice(first.end, second.start),
      ...second.items,
      ...base.slice(second.end),
    ];
  }
  if (have_moved(base, mine) || have_moved(base, theirs)) {
    const [old, a, b] = [by_name(base), by_name(theirs), by_name(mine)];
    return merge_lists([...old.keys()], [...b.keys()], [...a.keys()]).map((name) => a.get(name) ?? b.get(name));
  }
  return base.flatMap((old, row) => {
    const [a, b] = [theirs[row], mine[row]];
    if (is_alike(b, old) || is_alike(a, b)) return [a];
    return is_alike(a, old) ? [b] : [a, b];
  });
}
