/** What JavaScript's lists lack. */
export const array = {
  /** Removes the first such item; false when there is none. */
  remove<T>(list: T[], item: T): boolean {
    const index = list.indexOf(item);
    if (index >= 0) list.splice(index, 1);
    return index >= 0;
  },

  /** Whether both are arrays of identical items. */
  equals: (a: unknown, b: unknown): boolean =>
    Array.isArray(a) && Array.isArray(b) && a.length === b.length && a.every((item, index) => item === b[index]),

  shortest_string_length: (texts: string[]): number =>
    texts.length === 0 ? 0 : Math.min(...texts.map((text) => text.length)),
};
