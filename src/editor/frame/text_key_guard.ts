import { is_text_field } from '#app/utils/elements.ts';

/**
 * Code 229 stands for a key that an input method takes. In Safari the one that ends a word comes after it, and nothing
 * else tells. On macOS a command may have this code, too.
 */
const is_of_input_method = ({ keyCode, ctrlKey, metaKey, target }: KeyboardEvent) =>
  keyCode === 229 && !ctrlKey && !metaKey && is_text_field(target);

/**
 * The keys by which an input method makes a word mean nothing to the editor.
 *
 * The browser's own undo would change text fields that nobody looks at, and its "select all" paints the whole window
 * blue. In a field that is being written in, both work.
 */
export function install_text_key_guard() {
  window.addEventListener('keydown', (event) => is_of_input_method(event) && event.stopImmediatePropagation(), true);
  // On the window, so that it comes after the workspace, which leaves alone a key that has been taken.
  window.addEventListener('keydown', (event) => {
    const is_command = navigator.platform.includes('Mac') ? event.metaKey : event.ctrlKey;
    if (is_command && /^[az]$/i.test(event.key) && !is_text_field(document.activeElement)) event.preventDefault();
  });
}
