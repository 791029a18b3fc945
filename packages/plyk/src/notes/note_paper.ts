/** The paper of notes, whether they hang from a block or lie on the workspace. */
import { NOTE_FONT } from '../css.ts';
import { Msg } from '../messages.ts';
import { svg_element } from '../svg.ts';
import { wrap_text } from '../text_width.ts';
import { type NoteTheme, note_colours } from '../theme.ts';
import { widget_div } from '../widget_div.ts';

export const HEAD_HEIGHT = 20;
const SIDE = 12;
const LINE = 20;

export type Paper = { text: string; theme: string; width: number; height: number };

const colours_of = (theme: string) => note_colours[theme as NoteTheme] ?? note_colours.YELLOW_COMMENT;

/** Draws a note into a group and gives its height: the paper grows with its text. */
export function draw_paper(group: SVGGElement, { text, theme, width, height: least }: Paper) {
  const { paper, head } = colours_of(theme);
  const lines = wrap_text(text || (Msg.SAY_SOMETHING ?? ''), width - 2 * SIDE, NOTE_FONT);
  const height = Math.max(least, HEAD_HEIGHT + 2 * 8 + lines.length * LINE);
  group.replaceChildren();
  svg_element('rect', { class: 'blocklyNotePaper', width, height, rx: 8, fill: paper }, group);
  const top = `M0 8a8 8 0 0 1 8-8H${width - 8}a8 8 0 0 1 8 8v${HEAD_HEIGHT - 8}H0z`;
  svg_element('path', { class: 'blocklyNoteHead', d: top, fill: head }, group);
  const y = HEAD_HEIGHT + 22;
  const label = svg_element('text', { class: 'blocklyNoteText', opacity: text ? 1 : 0.5 }, group);
  for (const [index, line] of lines.entries()) {
    svg_element('tspan', { x: SIDE, y: y + index * LINE }, label).textContent = line;
  }
  return height;
}

/** Lets the child write on the paper; `done` gets the text when it has finished. */
export function write_on_paper(group: SVGGElement, text: string, done: (text: string) => void) {
  const paper = group.querySelector('.blocklyNotePaper')?.getBoundingClientRect();
  if (!paper) return;
  const scale = paper.width / Number(group.querySelector('.blocklyNotePaper')?.getAttribute('width'));
  const input = document.createElement('textarea');
  input.className = 'blocklyNoteInput';
  input.value = text;
  input.placeholder = Msg.SAY_SOMETHING ?? '';
  input.style.cssText = `width: ${paper.width / scale}px; height: ${paper.height / scale - HEAD_HEIGHT}px`;
  input.style.background = group.querySelector('.blocklyNotePaper')?.getAttribute('fill') ?? '';
  input.addEventListener('keydown', (event) => {
    event.stopPropagation();
    if (event.key === 'Escape') widget_div.hide_if_owner(group);
  });
  widget_div.show(group, () => done(input.value));
  const { DIV } = widget_div;
  DIV.append(input);
  const top = paper.top + HEAD_HEIGHT * scale;
  DIV.style.cssText = `left: ${paper.left}px; top: ${top}px; transform-origin: 0 0; transform: scale(${scale})`;
  input.focus({ preventScroll: true });
}
