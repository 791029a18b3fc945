import { is_text_field } from '#app/utils/elements.ts';

/** Tells of the keys that programs hear, by their codes: "down" again and again while one is held, and once "up". */
export function listen_to_keys(on_key: (key: string, value: 'down' | 'up') => void) {
  const held = new Set<string>();
  const release = (key: string) => {
    if (held.delete(key)) on_key(key, 'up');
  };
  document.body.addEventListener('keydown', ({ keyCode, target, metaKey }) => {
    const key = key_of(keyCode);
    // What is typed, also as an answer, is not meant for the game; nor are shortcuts, of which macOS tells no end.
    if (key === undefined || is_text_field(target) || metaKey) return;
    held.add(key);
    on_key(key, 'down');
  });
  document.body.addEventListener('keyup', ({ keyCode }) => release(key_of(keyCode) ?? ''));
  // Another window hears the key come up.
  window.addEventListener('blur', () => [...held].forEach(release));
}

const ENTER = 13;
const SPACE = 32;
/** Left, up, right, down. */
const ARROWS = [37, 40] as const;
const DIGITS = [48, 57] as const;
const LETTERS = [65, 90] as const;
const KEYPAD_DIGITS = [96, 105] as const;

/** The code by which programs know a key; nothing for a key that they do not hear. */
function key_of(code: number): string | undefined {
  const is_in = ([first, last]: readonly [number, number]) => code >= first && code <= last;
  if (is_in(KEYPAD_DIGITS)) return String(code - KEYPAD_DIGITS[0] + DIGITS[0]);
  return code === ENTER || code === SPACE || [ARROWS, DIGITS, LETTERS].some(is_in) ? String(code) : undefined;
}
