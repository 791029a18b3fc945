import { is_text_field } from '#app/utils/elements.ts';

/**
 * The browser's own undo would change text fields that nobody looks at, and its "select all" paints the whole window
 * blue. In a field that is being written in, both work.
 */
export function install_text_key_guard() {
  // On the window, so that it comes after the workspace, which leaves alone a key that has been taken.
  window.addEventListener('keydown', (event) => {
    const is_command = navigator.platform.includes('Mac') ? event.metaKey : event.ctrlKey;
    if (is_command && /^[az]$/i.test(event.key) && !is_text_field(document.activeElement)) event.preventDefault();
  });
}
