/** The browser's own copying takes several times as long for a list of millions. */
export const copy_list = (list: readonly unknown[]): unknown[] =>
  list.map((item) => (typeof item === 'object' ? structuredClone(item) : item));
