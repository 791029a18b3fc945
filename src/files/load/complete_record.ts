import { filter_values } from '#document/builders/map_values.ts';

/** The defaults under what is given; a key without a value counts as missing. */
export function complete<T extends object>(defaults: T, given: Partial<T> = {}): T {
  const kept = Object.fromEntries(Object.entries(given).filter(([, value]) => value !== undefined && value !== null));
  // The first spread keeps the order of the keys, so that a file that is opened and saved again is the same.
  return { ...kept, ...defaults, ...kept };
}

export const is_record = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Without what is no record at all. */
export const only_records = <R>(records: Record<string, R>) => filter_values(records, is_record);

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
