/** The record with other values: the very same one when none has changed, as after most edits. */
export function update_values<V>(values: Record<string, V>, change: (value: V, key: string) => V): Record<string, V> {
  const updated = Object.entries(values).map(([key, value]) => [key, change(value, key)] as const);
  return updated.every(([key, value]) => value === values[key]) ? values : Object.fromEntries(updated);
}
