/** The field that holds the value of a literal block. */
export const LITERAL_FIELDS: ReadonlyMap<string, string> = new Map([
  ['math_number', 'NUM'],
  ['text', 'TEXT'],
  ['logic_boolean', 'BOOL'],
]);

/** Fields are stored as texts. Only a number block's text is a number, and it may also hold a word. */
export function literal_param(type: string, field: string, text: string): string | number {
  return type === 'math_number' && field === 'NUM' ? number_or_text(text) : text;
}

export function number_or_text(value: string | number): string | number {
  if (typeof value === 'number' || value.trim() === '') return value;
  const number = Number(value);
  return Number.isNaN(number) ? value : number;
}
