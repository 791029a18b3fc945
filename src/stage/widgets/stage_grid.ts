import { Container, Graphics } from 'pixi.js';
import { keep_out_of_images } from '../core/editing_marks.ts';
import type { StageApp } from '../core/stage_app.ts';
import { widget_text } from './widget_text.ts';

const LINE_DISTANCE = 20;
const NUMBER_DISTANCE = 100;
const FONT = { fontFamily: ['STHeitiSC-Medium'], fontSize: 16, fontWeight: 'bold' } as const;

function line_style(offset: number) {
  if (offset === 0) return { width: 2, color: '#D8D8D8', alpha: 0.7 };
  return { width: 2, color: '#E6E6E6', alpha: offset % NUMBER_DISTANCE === 0 ? 0.4 : 0.15 };
}

/** 0, step, 2 step ... below the end. */
const steps = (step: number, end: number) => Array.from({ length: Math.ceil(end / step) }, (_, i) => i * step);

/** Lines and numbers by which to find coordinates on the stage. */
export class StageGrid {
  readonly container = keep_out_of_images(new Container({ label: 'grid', eventMode: 'none', visible: false }));
  private readonly app: StageApp;

  constructor(app: StageApp) {
    this.app = app;
    app.root.addChild(this.container);
    app.unfelt.add(this.container);
    app.events.add_listener('stage:resize', () => this.set_visible(this.container.visible));
  }

  set_visible(visible: boolean) {
    this.container.visible = visible;
    if (visible) this.draw();
  }

  private draw() {
    for (const part of this.container.removeChildren()) part.destroy();
    const [right, bottom] = [this.app.width / 2, this.app.height / 2];
    const lines = new Graphics();
    this.container.addChild(lines);
    for (const offset of steps(LINE_DISTANCE, bottom)) {
      for (const y of new Set([offset, -offset])) {
        lines.moveTo(-right, y).lineTo(right, y).stroke(line_style(offset));
      }
    }
    for (const offset of steps(LINE_DISTANCE, right)) {
      for (const x of new Set([offset, -offset])) {
        lines.moveTo(x, -bottom).lineTo(x, bottom).stroke(line_style(offset));
      }
    }
    lines.poly([right - 10, 5, right, 0, right - 10, -5]).fill('#D8D8D8');
    lines.poly([-5, 10 - bottom, 0, -bottom, 5, 10 - bottom]).fill('#D8D8D8');

    this.write('0', 5, 5);
    for (const n of steps(NUMBER_DISTANCE, bottom).slice(1)) {
      this.write(String(n), 5, 5 - n);
      this.write(String(-n), 5, 5 + n);
    }
    for (const n of steps(NUMBER_DISTANCE, right).slice(1)) {
      this.write(String(n), 5 + n, 5);
      this.write(String(-n), 5 - n, 5);
    }
    this.write('X', right - 18, -26);
    this.write('Y', 10, 10 - bottom);
  }

  /** White on black, to be read on any background. */
  private write(text: string, x: number, y: number) {
    for (const [fill, down] of [
      ['#000', 0],
      ['#fff', 1],
    ] as const) {
      const label = widget_text(text, { ...FONT, fill });
      // The last number of an axis stands before its line where the view ends behind it.
      const is_cut = x + label.width > this.app.width / 2;
      label.position.set(is_cut ? x - label.width - 10 : x, y + down);
      label.alpha = 0.8;
      this.container.addChild(label);
    }
  }
}
