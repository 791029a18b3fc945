export const by_id = <R extends { id: string }>(records: R[]): Record<string, R> =>
  Object.fromEntries(records.map((record) => [record.id, record]));
