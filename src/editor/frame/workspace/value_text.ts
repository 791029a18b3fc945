type ValueWords = { yes: string; no: string; circular: string };

/** What a block has answered, as the child reads it: a list as its items in brackets. */
export function value_text(value: unknown, words: ValueWords, around: unknown[] = []): string {
  if (value === true) return words.yes;
  if (value === false) return words.no;
  if (!Array.isArray(value)) return String(value);
  if (around.includes(value)) return words.circular;
  return `[${value.map((item) => value_text(item, words, [...around, value])).join(',')}]`;
}
