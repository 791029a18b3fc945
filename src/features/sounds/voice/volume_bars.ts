import { Graphics } from 'pixi.js';

type BarStyle = { width: number; step: number; min: number; max: number; per_side: number; color: string };

export const recorder_bars: BarStyle = { width: 7, step: 15, min: 10, max: 65, per_side: 8, color: '#FF4455' };
export const player_bars: BarStyle = { width: 3, step: 8, min: 5, max: 23, per_side: 14, color: '#11B87A' };

/** Two mirrored rows of bars of random heights, left and right of a gap around the origin. */
export class VolumeBars {
  readonly graphics = new Graphics({ eventMode: 'none' });
  private readonly style: BarStyle;
  private readonly gap: number;

  constructor(style: BarStyle, gap: number) {
    this.style = style;
    this.gap = gap;
    this.shuffle();
  }

  /** From the origin to the outer edge of the last bar. */
  get reach() {
    const { width, step, per_side } = this.style;
    return this.gap / 2 + (per_side - 1) * step + width;
  }

  shuffle() {
    const { width, step, min, max, per_side, color } = this.style;
    this.graphics.clear();
    for (let index = 0; index < per_side; index++) {
      const height = min + Math.random() * (max - min);
      const inner = this.gap / 2 + index * step;
      for (const x of [inner, -inner - width]) this.graphics.roundRect(x, -height / 2, width, height, width / 2);
    }
    this.graphics.fill(color);
  }
}
