/** Fields take over what is typed when they are left. Whoever is about to close or replace the project waits for that. */
export function finish_typing() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

const is_field = (element: Element | null): element is HTMLInputElement | HTMLTextAreaElement =>
  element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement;

/** Nobody is where there is no page. */
export const is_typing = () => 'document' in globalThis && is_field(document.activeElement);

let is_interrupted = false;

/** Whether a field is left only to take over its text. One that closes when it is left stays open then. */
export const is_typing_interrupted = () => is_interrupted;

/** Has the field take over what is typed so far, and lets the user go on where they were. */
export async function interrupt_typing() {
  const field = document.activeElement;
  if (!is_field(field)) return finish_typing();
  const { selectionStart, selectionEnd } = field;
  is_interrupted = true;
  field.blur();
  is_interrupted = false;
  // What the field makes of the text is drawn first.
  await Promise.resolve();
  field.focus({ preventScroll: true });
  // Only fields for text have a selection.
  if (selectionStart !== null) field.setSelectionRange(selectionStart, selectionEnd);
}
