/** The input that lies over a field while the child types into it: what it looks like and where it stands. */
import { SIZE } from '../drawing/shapes.ts';
import { widget_div } from '../page/widget_div.ts';

/** Px. Blocks that are drawn smaller than this can't be read while one types. */
const LEAST_FONT = 14;
/** Px. What a long text keeps at the window's right edge. */
const LEAST_WIDTH = 160;
/** Kept free at the edges of the window. */
const EDGE = 8;

/**
 * Covers the field, in px of the window; on small blocks it is larger than that, round the same middle. A text that
 * reaches out of the window scrolls in the input.
 */
export function lay_over(input: HTMLInputElement, field: DOMRect, scale: number) {
  const font = Math.max(LEAST_FONT, SIZE.font * scale);
  const growth = font / (SIZE.font * scale);
  const height = field.height * growth;
  const wanted = field.width * growth;
  const end = innerWidth - EDGE;
  const left = Math.max(EDGE, Math.min(field.left + (field.width - wanted) / 2, end - Math.min(wanted, LEAST_WIDTH)));
  const { style } = widget_div.DIV;
  style.left = `${left}px`;
  style.top = `${field.top + (field.height - height) / 2}px`;
  input.style.width = `${Math.min(wanted, end - left)}px`;
  input.style.height = `${height}px`;
  input.style.fontSize = `${font}px`;
}

/** Says above the input what may be typed; the empty text says nothing. */
export function show_hint(input: HTMLInputElement, text: string) {
  const hint = input.nextElementSibling ?? document.createElement('output');
  hint.className = 'blocklyInputHint';
  hint.textContent = text;
  if (text) input.after(hint);
  else hint.remove();
}

/** Puts in another text and leaves caret and selection where they are in it: at the end, or behind the same letters. */
export function replace_text(input: HTMLInputElement | HTMLTextAreaElement, text: string) {
  const { value, selectionStart, selectionEnd } = input;
  const follow = (at: number) =>
    at < value.length && text.startsWith(value.slice(0, at)) ? at : Math.max(0, text.length - (value.length - at));
  input.value = text;
  input.setSelectionRange(follow(selectionStart ?? 0), follow(selectionEnd ?? 0));
}

const flashes = ['#fff', '#ffd9d4', '#fff', '#ffd9d4', '#fff'].map((background) => ({ background }));

/** Takes back what can't stand here and flashes. What it was typed over is selected again: the next key replaces it. */
export function refuse_text(input: HTMLInputElement, text_before: string, refused: string | null) {
  const end = input.selectionEnd ?? 0;
  const rest = input.value.length - end;
  input.value = text_before;
  input.setSelectionRange(end - (refused?.length ?? 0), text_before.length - rest);
  input.animate(flashes, { duration: 750 });
}
