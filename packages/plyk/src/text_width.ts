// Widths of texts on blocks. The same few hundred texts stand on thousands of blocks, so each is measured once.
import { BLOCK_FONT } from './css.ts';

const widths = new Map<string, number>();
let pen: CanvasRenderingContext2D | null | undefined;

function measure(text: string, font: string) {
  pen ??= document.createElement('canvas').getContext('2d');
  if (!pen) throw new Error('This page cannot measure texts.');
  pen.font = font;
  return pen.measureText(text).width;
}

export function text_width(text: string) {
  let width = widths.get(text);
  if (width === undefined) {
    width = Math.ceil(measure(text, BLOCK_FONT));
    widths.set(text, width);
  }
  return width;
}

let fonts_arrived = 0;

/** Forgets the widths when a font has arrived since. Whoever gets another number than before must lay out anew. */
export function check_text_widths() {
  if ([...widths].slice(0, 20).some(([text, width]) => Math.ceil(measure(text, BLOCK_FONT)) !== width)) {
    widths.clear();
    fonts_arrived += 1;
  }
  return fonts_arrived;
}

/** Breaks a text into lines: between words where there are blanks, anywhere in Chinese and in words that are too long. */
export function wrap_text(text: string, width: number, font: string): string[] {
  return text.split('\n').flatMap((paragraph) => {
    const lines: string[] = [];
    let line = '';
    for (const piece of paragraph.match(/[\u2e80-\uffef]|\s+|[^\s\u2e80-\uffef]+/g) ?? []) {
      if (measure(line + piece, font) <= width) {
        line += piece;
        continue;
      }
      if (line) lines.push(line);
      line = piece.trimStart();
      while (measure(line, font) > width) {
        let fits = line.length - 1;
        while (fits > 1 && measure(line.slice(0, fits), font) > width) fits -= 1;
        lines.push(line.slice(0, fits));
        line = line.slice(fits);
      }
    }
    lines.push(line);
    return lines;
  });
}
