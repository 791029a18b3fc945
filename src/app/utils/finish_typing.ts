/** Fields take over what is typed when they are left. Whoever is about to close or replace the project waits for that. */
export function finish_typing() {
  if (document.activeElement instanceof HTMLElement) document.activeElement.blur();
}

const is_field = (element: Element | null): element is HTMLInputElement | HTMLTextAreaElement =>
  element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement;

/** Nobody is where there is no page. */
export const is_typing = () => 'document' in globalThis && is_field(document.activeElement);

/** Only fields for text have one. */
const selection_in = (element: Element) =>
  is_field(element) && element.selectionStart !== null
    ? { start: element.selectionStart, end: element.selectionEnd }
    : undefined;

/** Gives an element the keys back, and a text its cursor: the page selects all of a field that is entered anew. */
export function return_to(element: HTMLElement, selection = selection_in(element)) {
  element.focus({ preventScroll: true });
  if (is_field(element) && selection) element.setSelectionRange(selection.start, selection.end);
}

let is_interrupted = false;

/** Whether a field is left only to take over its text. One that closes when it is left stays open then. */
export const is_typing_interrupted = () => is_interrupted;

/** Has the field take over what is typed so far, and lets the user go on where they were. */
export async function interrupt_typing() {
  const field = document.activeElement;
  if (!is_field(field)) return finish_typing();
  const selection = selection_in(field);
  is_interrupted = true;
  field.blur();
  is_interrupted = false;
  // What the field makes of the text is drawn first.
  await Promise.resolve();
  return_to(field, selection);
}
