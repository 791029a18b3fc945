import { is_text_field } from '#app/utils/elements.ts';

/** The browser's own undo would change text fields that nobody looks at. In the one being written in it works. */
export function install_undo_key_guard() {
  // On the window, so that it comes after the workspace, which leaves alone a key that has been taken.
  window.addEventListener('keydown', (event) => {
    const is_undo = event.code === 'KeyZ' && (navigator.platform.includes('Mac') ? event.metaKey : event.ctrlKey);
    if (is_undo && !is_text_field(document.activeElement)) event.preventDefault();
  });
}
