/** The keys that a block can ask for: what stands on them, and their code as it is stored. */
type Keys = [label: string, value: string][];

const row = (labels: string): Keys => [...labels].map((label) => [label, String(label.charCodeAt(0))]);

export const NumKeys = row('1234567890');
export const FirstLineKeys = row('QWERTYUIOP');
export const SecondLineKeys = row('ASDFGHJKL');
export const ThirdLineKeys = row('ZXCVBNM');

export const OtherKeys = {
  enter: '13',
  space: '32',
  left: '37',
  up: '38',
  right: '39',
  down: '40',
  any: 'any',
} as const;

const values = new Set([
  ...[NumKeys, FirstLineKeys, SecondLineKeys, ThirdLineKeys].flat().map(([, value]) => value),
  ...Object.values(OtherKeys),
]);

/** The digits beside the keyboard have codes of their own, so much higher. */
const NUMBER_PAD = { first: 96, last: 105, above_digits: 48 };

/** What is stored for a key that was pressed; nothing for one that no block can ask for. */
export function read_key_code(code: number): string | undefined {
  const is_pad = code >= NUMBER_PAD.first && code <= NUMBER_PAD.last;
  const value = String(is_pad ? code - NUMBER_PAD.above_digits : code);
  return values.has(value) ? value : undefined;
}
