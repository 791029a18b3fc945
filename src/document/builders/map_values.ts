export const map_values = <V, W>(records: Record<string, V>, change: (value: V) => W): Record<string, W> =>
  Object.fromEntries(Object.entries(records).map(([id, value]) => [id, change(value)]));

export const filter_values = <V>(records: Record<string, V>, is_kept: (value: V, id: string) => boolean) =>
  Object.fromEntries(Object.entries(records).filter(([id, value]) => is_kept(value, id))) as Record<string, V>;

export const pick_ids = <V>(records: Record<string, V>, ids: Iterable<string>): Record<string, V> => {
  const picked: Record<string, V> = {};
  for (const id of ids) if (records[id]) picked[id] = records[id];
  return picked;
};
