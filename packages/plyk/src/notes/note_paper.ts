import { events } from '../change/event_service.ts';
import { Msg } from '../definitions/messages.ts';
import { NOTE_FONT } from '../drawing/css.ts';
import { svg_element } from '../drawing/svg.ts';
import { measure_text } from '../drawing/text_width.ts';
import { type NoteTheme, note_colours } from '../drawing/theme.ts';
import { replace_text } from '../fields/input_box.ts';
import { widget_div } from '../page/widget_div.ts';
import { gen_uid } from '../utils/uid.ts';
import { wrap_text } from './wrap_text.ts';

export const HEAD_HEIGHT = 20;
const SIDE = 12;
const LINE = 20;
/** Kept free below what is written, at the edge of the window. In px. */
const WINDOW_EDGE = 8;

export const colours_of_note = (theme: string) => note_colours[theme as NoteTheme] ?? note_colours.YELLOW_COMMENT;

/** Longer than a child writes. More would keep the page busy; it stays in the note, and is there when it is written on. */
const MOST_SHOWN = 10_000;

type Note = { text: string; theme: string; width: number; height: number };

function wrap({ text, width }: Note) {
  const fits = (line: string) => measure_text(line, NOTE_FONT) <= width - 2 * SIDE;
  const shown = text.length > MOST_SHOWN ? `${text.slice(0, MOST_SHOWN)}…` : text;
  return wrap_text(shown || (Msg.SAY_SOMETHING ?? ''), fits);
}

/** The height of a paper with its text, also of one that is not drawn. */
export const paper_height = (note: Note, lines = wrap(note)) =>
  Math.max(note.height, HEAD_HEIGHT + 2 * 8 + lines.length * LINE);

/** The paper of notes, whether they hang from a block or lie on the workspace. It grows with its text. */
export class NotePaper {
  readonly group = svg_element('g');
  height = 0;
  private input: HTMLTextAreaElement | undefined;

  get is_written_on() {
    return this.input !== undefined;
  }

  draw(note: Note) {
    const { text, theme, width } = note;
    const { paper, head } = colours_of_note(theme);
    const lines = wrap(note);
    const height = paper_height(note, lines);
    this.height = height;
    this.group.replaceChildren();
    svg_element('rect', { class: 'blocklyNotePaper', width, height, rx: 8, fill: paper }, this.group);
    const top = `M0 8a8 8 0 0 1 8-8H${width - 8}a8 8 0 0 1 8 8v${HEAD_HEIGHT - 8}H0z`;
    svg_element('path', { class: 'blocklyNoteHead', d: top, fill: head }, this.group);
    const label = svg_element('text', { class: 'blocklyNoteText', opacity: text ? 1 : 0.5 }, this.group);
    for (const [index, line] of lines.entries()) {
      svg_element('tspan', { x: SIDE, y: HEAD_HEIGHT + 22 + index * LINE }, label).textContent = line;
    }
    const { input } = this;
    if (!input) return;
    // The next letter stores all of it: what a co-editor has written, too.
    if (input.value !== text) replace_text(input, text);
    input.style.background = paper;
    input.style.height = `${height - HEAD_HEIGHT}px`;
  }

  /**
   * Lets the child write on the paper; `store` gets the text with every letter, and `get_note` gives the note as it is then.
   * All of it is one step to undo.
   */
  write(get_note: () => Note, store: (text: string) => void, end?: () => void) {
    const input = document.createElement('textarea');
    const { width } = get_note();
    input.className = 'blocklyNoteInput';
    input.placeholder = Msg.SAY_SOMETHING ?? '';
    input.style.width = `${width}px`;
    const step = gen_uid();
    input.addEventListener('input', () => {
      events.in_group(step, () => store(input.value));
      this.draw(get_note());
    });
    input.addEventListener('keydown', (event) => {
      event.stopPropagation();
      if (event.key === 'Escape') widget_div.hide_if_owner(this);
    });
    // The workspace moves on the page when the window is resized.
    const observer = new ResizeObserver(() => this.place_input(input, width));
    widget_div.show(this, () => {
      observer.disconnect();
      this.input = undefined;
      end?.();
    });
    this.input = input;
    widget_div.DIV.append(input);
    this.place_input(input, width);
    if (this.group.ownerSVGElement) observer.observe(this.group.ownerSVGElement);
    this.draw(get_note());
    input.focus({ preventScroll: true });
  }

  /** The note goes, and what is written on it would go, too. */
  close() {
    widget_div.hide_if_owner(this);
  }

  private place_input(input: HTMLTextAreaElement, note_width: number) {
    const { left, top, width } = this.group.getBoundingClientRect();
    const scale = width / note_width;
    const first_line = top + HEAD_HEIGHT * scale;
    input.style.maxHeight = `${(innerHeight - WINDOW_EDGE - first_line) / scale}px`;
    const { DIV } = widget_div;
    DIV.style.cssText = `left: ${left}px; top: ${first_line}px; transform-origin: 0 0; transform: scale(${scale})`;
  }
}
