const is_text_field = (element: Element | null) =>
  element instanceof HTMLElement && element.matches('input, textarea, [contenteditable]');

/** The browser's own undo would change text fields that nobody looks at. In the one being written in it works. */
export function install_undo_key_guard() {
  document.addEventListener('keydown', (event) => {
    const is_undo = event.code === 'KeyZ' && (navigator.platform.includes('Mac') ? event.metaKey : event.ctrlKey);
    if (is_undo && !is_text_field(document.activeElement)) event.preventDefault();
  });
}
