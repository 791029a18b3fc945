/** The defaults under what is given; a key without a value counts as missing. */
export const complete = <T extends object>(defaults: T, given: Partial<T> = {}): T => ({
  ...defaults,
  ...Object.fromEntries(Object.entries(given).filter(([, value]) => value !== undefined && value !== null)),
});

export const is_record = (value: unknown): value is object =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Without what is no record at all. */
export const only_records = <R>(records: Record<string, R>): Record<string, R> =>
  Object.fromEntries(Object.entries(records).filter(([, record]) => is_record(record)));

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
