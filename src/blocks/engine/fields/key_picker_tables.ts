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

/** By their places on the keyboard, as `KeyboardEvent.code` names them. */
const values_by_place = new Map([
  ...[NumKeys, FirstLineKeys, SecondLineKeys, ThirdLineKeys].flat(),
  ['Enter', OtherKeys.enter],
  ['Space', OtherKeys.space],
  ['ArrowLeft', OtherKeys.left],
  ['ArrowUp', OtherKeys.up],
  ['ArrowRight', OtherKeys.right],
  ['ArrowDown', OtherKeys.down],
]);
const values = new Set(values_by_place.values());

/** An input method may give each key this code, also where nobody types. Letters then go by their place. */
const INPUT_METHOD = 229;

/** The digits beside the keyboard have codes of their own, so much higher. */
const NUMBER_PAD = { first: 96, last: 105, above_digits: 48 };

/** What is stored for a key that was pressed; nothing for one that no block can ask for. */
export function read_key({ keyCode, code }: Pick<KeyboardEvent, 'keyCode' | 'code'>): string | undefined {
  if (keyCode === INPUT_METHOD) return values_by_place.get(code.replace(/^(Key|Digit|Numpad)/, ''));
  const is_pad = keyCode >= NUMBER_PAD.first && keyCode <= NUMBER_PAD.last;
  const value = String(is_pad ? keyCode - NUMBER_PAD.above_digits : keyCode);
  return values.has(value) ? value : undefined;
}
