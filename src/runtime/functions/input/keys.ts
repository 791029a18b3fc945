import { is_text_field } from '#app/utils/elements.ts';
import { read_key } from '#blocks/engine/fields/key_picker_tables.ts';

/** The same when a key goes down and when it comes up, whatever an input method makes of its code meanwhile. */
const place_of = ({ code, keyCode }: KeyboardEvent) => code || keyCode;

/** Tells of the keys that programs hear, by their codes: "down" again and again while one is held, and once "up". */
export function listen_to_keys(on_key: (key: string, value: 'down' | 'up') => void) {
  const held = new Map<string | number, string>();
  const release = (place: string | number) => {
    const key = held.get(place);
    if (key === undefined) return;
    held.delete(place);
    on_key(key, 'up');
  };
  document.body.addEventListener('keydown', (event) => {
    const key = read_key(event);
    // What is typed, also as an answer, is not meant for the game; nor are shortcuts, of which macOS tells no end.
    if (key === undefined || is_text_field(event.target) || event.metaKey) return;
    held.set(place_of(event), key);
    on_key(key, 'down');
  });
  document.body.addEventListener('keyup', (event) => release(place_of(event)));
  // Another window hears the key come up.
  window.addEventListener('blur', () => [...held.keys()].forEach(release));
}
