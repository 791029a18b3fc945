/**
 * The values of a program are numbers, texts, booleans, lists, and references that only block functions
 * understand. A block that reports nothing gives `undefined`.
 */

/** A text that is blank reads as 0, one that is no number as NaN; a list reads as its text. */
export function number_of(value: unknown): number {
  return typeof value === 'number' ? value : Number(value);
}

/** A list reads as its items joined by commas. */
export function text_of(value: unknown): string {
  return typeof value === 'string' ? value : String(value ?? '');
}

/** The number that a child would see in the value: none in a blank text, a list or a word. */
export function plain_number_of(value: unknown): number | undefined {
  if (typeof value === 'number') return value;
  if (typeof value === 'boolean') return value ? 1 : 0;
  if (typeof value !== 'string' || value.trim() === '') return undefined;
  const number = Number(value);
  return Number.isNaN(number) ? undefined : number;
}

export function is_promise(value: unknown): value is PromiseLike<unknown> {
  return typeof value === 'object' && value !== null && typeof (value as { then?: unknown }).then === 'function';
}
