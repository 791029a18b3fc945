/** Fields take over what is typed when they are left. Whoever is about to close or replace the project waits for that. */
export function finish_typing() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}
