// Widths of texts on blocks. The same few hundred texts stand on thousands of blocks, so each is measured once.
import { BLOCK_FONT } from './css.ts';

const widths = new Map<string, number>();
let pen: CanvasRenderingContext2D | null | undefined;

export function measure_text(text: string, font: string) {
  pen ??= document.createElement('canvas').getContext('2d');
  if (!pen) throw new Error('This page cannot measure texts.');
  pen.font = font;
  return pen.measureText(text).width;
}

export function text_width(text: string) {
  let width = widths.get(text);
  if (width === undefined) {
    width = Math.ceil(measure_text(text, BLOCK_FONT));
    widths.set(text, width);
  }
  return width;
}

let fonts_arrived = 0;

/** Forgets the widths when a font has arrived since. Whoever gets another number than before must lay out again. */
export function check_text_widths() {
  if ([...widths].slice(0, 20).some(([text, width]) => Math.ceil(measure_text(text, BLOCK_FONT)) !== width)) {
    widths.clear();
    fonts_arrived += 1;
  }
  return fonts_arrived;
}
