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

/** What two people have made of one list at the same time. Neither loses an item that they have written. */
export function merge_items(base: Items, mine: Items, theirs: Items): Items {
  const [own, other] = [find_change(base, mine), find_change(base, theirs)];
  if (other.end <= own.start || own.end <= other.start) {
    const [first, second] = other.end <= own.start ? [other, own] : [own, other];
    return [
      ...base.slice(0, first.start),
      ...first.items,
      ...base.slice(first.end, second.start),
      ...second.items,
      ...base.slice(second.end),
    ];
  }
  const rows = Math.max(base.length, mine.length, theirs.length);
  return Array.from({ length: rows }).flatMap((_, row) => {
    const item_of = (list: Items) => list.slice(row, row + 1);
    const [old, a, b] = [base, theirs, mine].map(item_of) as [Items, Items, Items];
    if (is_alike(b, old) || is_alike(a, b)) return a;
    return is_alike(a, old) ? b : [...a, ...b];
  });
}
