/** Plain records: copied, and laid over one another. */

/** Page elements, dates and objects of classes are no records. */
function is_record(value: unknown): value is Record<string, unknown> {
  if (typeof value !== 'object' || value === null) return false;
  const prototype = Object.getPrototypeOf(value);
  return prototype === Object.prototype || prototype === null;
}

/** Copies lists and records, however deep; everything else in them stays the same object. */
export function clone_deep<T>(value: T): T {
  if (Array.isArray(value)) return value.map(clone_deep) as T;
  if (!is_record(value)) return value;
  return Object.fromEntries(Object.entries(value).map(([key, inner]) => [key, clone_deep(inner)])) as T;
}

/** Options over their defaults. Keys that the defaults lack are dropped; without options the defaults themselves. */
export function parse_attr_deep<T extends object>(defaults: T, overrides?: unknown): T {
  if (!overrides) return defaults;
  const result = clone_deep(defaults) as Record<string, unknown>;
  const given = overrides as Record<string, unknown>;
  for (const [key, standard] of Object.entries(defaults)) {
    const value = given[key];
    if (value !== undefined && value !== null) {
      result[key] = is_record(standard) ? parse_attr_deep(standard, value) : value;
    }
  }
  return result as T;
}
