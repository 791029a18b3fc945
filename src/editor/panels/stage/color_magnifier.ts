import { hex_digits } from '#app/utils/texts.ts';
import type { Point, Size } from '#document/project_document.ts';

/** What the magnifier looks at. Its parts count from the view's top left. */
type StageImage = {
  extract_canvas(x: number, y: number, width: number, height: number): CanvasImageSource;
  extract_pixels(x: number, y: number, width: number, height: number): ArrayLike<number>;
};
type Config = {
  /** Stage pixels across the lens, and how many screen pixels one of them gets. */
  range: number;
  scale: number;
};
type Pixel = [r: number, g: number, b: number, a: number];

const WHITE: Pixel = [255, 255, 255, 255];

const rgb_to_hex = (...channels: number[]) => `#${hex_digits(channels)}`;

/** Draws the stage enlarged round a point, and reads the colour there. */
export class ColorMagnifier {
  readonly lens = document.createElement('canvas');
  private readonly stage: StageImage;
  private readonly stage_size: Size;
  private readonly config: Config;
  private current_color = '';

  constructor(stage: StageImage, stage_size: Size, { range, scale }: Config = { range: 40, scale: 4 }) {
    this.stage = stage;
    this.stage_size = stage_size;
    const whole = Math.ceil(range);
    // An odd number of pixels has one in the middle.
    this.config = { range: whole % 2 ? whole : whole + 1, scale: Math.ceil(scale) };
    this.lens.width = this.lens.height = this.config.range * this.config.scale;
    this.context().scale(this.config.scale, this.config.scale);
  }

  private context() {
    const context = this.lens.getContext('2d');
    if (!context) throw new Error('The magnifier has nothing to draw on.');
    return context;
  }

  /** Shows the surroundings of a point of the stage, which is displayed at `factor` times its size. */
  show(x: number, y: number, factor: number) {
    const [left, top] = [Math.floor(x), Math.floor(y)];
    const side = this.lens.width;
    const half = side / (2 * factor * this.config.scale);
    const part = this.stage.extract_canvas(left - half, top - half, side / factor, side / factor);
    const context = this.context();
    context.clearRect(0, 0, side, side);
    context.drawImage(part, 0, 0, side, side);
    this.frame_middle(context);
    this.current_color = rgb_to_hex(...this.get_single_pixel({ x, y }).slice(0, 3));
  }

  /** A black and a white line round the pixel whose colour counts, so that they stand out on every colour. */
  private frame_middle(context: CanvasRenderingContext2D) {
    const { range, scale } = this.config;
    const middle = (range - 1) / 2;
    context.lineWidth = 1 / scale;
    for (const [distance, color] of [
      [1, 'black'],
      [2, 'white'],
    ] as const) {
      const start = middle - distance / scale;
      const side = (scale + 2 * distance) / scale;
      context.strokeStyle = color;
      context.strokeRect(start, start, side, side);
    }
  }

  private is_out_of_stage({ x, y }: Point) {
    return x < 0 || y < 0 || x > this.stage_size.width - 1 || y > this.stage_size.height - 1;
  }

  /** White where the stage shows nothing. */
  private get_single_pixel(point: Point): Pixel {
    if (this.is_out_of_stage(point)) return WHITE;
    const [r = 0, g = 0, b = 0, a = 0] = Array.from(
      this.stage.extract_pixels(Math.floor(point.x), Math.floor(point.y), 1, 1),
    );
    return r || g || b || a ? [r, g, b, a] : WHITE;
  }

  get_current_color() {
    return this.current_color;
  }
}
