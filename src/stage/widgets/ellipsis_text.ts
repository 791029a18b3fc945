import { CanvasTextMetrics, type Text } from 'pixi.js';
import { fit_text, in_one_line } from './fit_text.ts';

/** One line that ends with "..." where it would be too wide, and keeps its whole text. */
export class EllipsisText {
  readonly text: Text;
  private full = '';
  private max_width: number;

  constructor(text: Text, max_width: number) {
    this.text = text;
    this.max_width = max_width;
  }

  get_full_text() {
    return this.full;
  }

  is_cut() {
    return this.text.text !== in_one_line(this.full);
  }

  set_text(full: string) {
    if (full !== this.full) this.fit(full, this.max_width);
  }

  set_max_width(max_width: number) {
    if (max_width !== this.max_width) this.fit(this.full, max_width);
  }

  private fit(full: string, max_width: number) {
    this.full = full;
    this.max_width = max_width;
    const width_of = (text: string) => CanvasTextMetrics.measureText(text, this.text.style).width;
    this.text.text = fit_text(full, max_width, width_of);
  }
}
