const SHORT_KEYS = new Map([
  ['meta', 'm'],
  ['id', 'i'],
  ['device_type', 'd'],
  ['product_code', 'p'],
  ['ext', 'e'],
  ['finger-print', 'fp'],
  ['body', 'b'],
  ['timestamp', 't'],
  ['event_id', 'e'],
  ['biz_data', 'd'],
  ['is_dev', 'tst'],
]);

/** Writes the keys of a batch as the collecting service wants them: at every depth, payloads included. */
export function shorten_keys(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(shorten_keys);
  if (typeof value !== 'object' || value === null) return value;
  return Object.fromEntries(
    Object.entries(value).map(([key, inner]) => [SHORT_KEYS.get(key) ?? key, shorten_keys(inner)]),
  );
}
