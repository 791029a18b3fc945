export const is_record = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const is_number = (value: unknown) => typeof value === 'number';
export const is_text = (value: unknown): value is string => typeof value === 'string';

export const text_of = (value: unknown) => (typeof value === 'object' ? undefined : String(value));

/**
 * What a file gives for a value, in the kind that the editor has there. Nothing when it is of another kind: a name may be a
 * number, but no list.
 */
function read_as(blank: unknown, given: unknown): unknown {
  if (given === undefined || given === null) return undefined;
  if (Array.isArray(blank)) {
    // A place or a size has its numbers, and any other list its own length.
    const is_list = Array.isArray(given) && blank.every((part, at) => !is_number(part) || Number.isFinite(given[at]));
    return is_list ? given : undefined;
  }
  if (is_record(blank)) {
    if (!is_record(given)) return undefined;
    const parts = Object.values(blank);
    const is_point = parts.length > 0 && parts.every(is_number);
    return is_point ? complete(blank, given) : given;
  }
  if (is_text(blank)) return text_of(given);
  if (is_number(blank)) {
    const number = is_text(given) ? Number.parseFloat(given) : given;
    return Number.isFinite(number) ? number : undefined;
  }
  return typeof blank === 'boolean' ? Boolean(given) : given;
}

/** The defaults under what is given; a key without a value, or with one of another kind, counts as missing. */
export function complete<T extends object>(defaults: T, given: Partial<T> = {}): T {
  const read = Object.entries(given).map(([key, value]) => [key, read_as(defaults[key as keyof T], value)]);
  const kept = Object.fromEntries(read.filter(([, value]) => value !== undefined));
  // The first spread keeps the order of the keys, so that a file that is opened and saved again is the same.
  return { ...kept, ...defaults, ...kept };
}

/** Names or ids. What a list names twice would be shown twice, or a hundred thousand times. */
export const once = (texts: string[]) => [...new Set(texts.filter(is_text))];

/** Without what is no record at all, or has an id that no operation on the document can name. */
export const only_records = <R>(records: Record<string, R>) =>
  Object.fromEntries(Object.entries(records).filter(([id, record]) => is_record(record) && id !== '__proto__'));

export const complete_all = <R extends { id: string }>(
  records: Record<string, R>,
  defaults: () => Omit<R, 'id'>,
): Record<string, R> =>
  Object.fromEntries(
    Object.entries(only_records(records)).map(([id, record]) => [
      id,
      { ...complete(defaults() as R, record), id } as R,
    ]),
  );

/** A variable may have any value, and a list has its items. */
export const complete_variables = <V extends { id: string; type: string; value: unknown }>(
  records: Record<string, V>,
  blank: () => Omit<V, 'id'>,
): Record<string, V> =>
  Object.fromEntries(
    Object.entries(complete_all(records, blank)).map(([id, variable]) => {
      const value = records[id]?.value ?? variable.value;
      return [id, { ...variable, value: variable.type === 'list' && !Array.isArray(value) ? [] : value }];
    }),
  );
