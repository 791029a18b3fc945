import { ImageSource, Rectangle, Texture, type TextureSource } from 'pixi.js';
import type { Size } from '#document/project_document.ts';

/** Every graphics card takes it. */
export const MAX_SIDE = 3072;
/** The side of a square: up to so large a drawing always has all its pixels, which is sharp at once and while it grows. */
const LARGE = 1600;

/**
 * The pixels of a vector drawing, or of a photograph with more than can be seen. It can be drawn at any density, and is as
 * large on the stage at each.
 */
export class VectorSource extends ImageSource {
  /** As it was loaded, or made smaller. */
  readonly image: HTMLImageElement | ImageBitmap;
  readonly own_size: Size;
  readonly min_density: number;
  readonly max_density: number;

  constructor(image: HTMLImageElement | ImageBitmap, own_size?: Size) {
    super({ resource: image, autoGenerateMipmaps: true });
    this.image = image;
    this.own_size = own_size ?? { width: this.width, height: this.height };
    const { width, height } = this.own_size;
    // Rounding must leave no part of a pixel over: Pixi loses a background that becomes a part of its image while hidden.
    this.on('resize', () => Object.assign(this, { width, height }));
    const side = Math.sqrt(width * height);
    this.max_density = MAX_SIDE / Math.max(width, height);
    this.min_density = Math.min(side > LARGE ? LARGE / 2 / side : 1, this.max_density);
    if (this.min_density < 1) this.draw_at(this.min_density);
  }

  /** Its frame is the drawing's own size, whatever its pixels add up to. */
  texture() {
    const { width, height } = this.own_size;
    return new Texture({ source: this, frame: new Rectangle(0, 0, width, height) });
  }

  /** Also when its pixels are far from so many: one that is a few columns wide has no others. */
  is_drawn_at(density: number) {
    return whole_columns(this.own_size, density) === this.pixelWidth;
  }

  /** With so many pixels for each of its own, or a few more. */
  draw_at(wanted_density: number) {
    const { width, height } = this.own_size;
    const columns = whole_columns(this.own_size, wanted_density);
    const density = columns / width;
    const canvas = document.createElement('canvas');
    canvas.width = columns;
    canvas.height = Math.round(height * density);
    canvas.getContext('2d')?.drawImage(this.image, 0, 0, canvas.width, canvas.height);
    this.resource = canvas;
    this.resize(width, canvas.height / density, density);
  }
}

/** As many as give nearly whole rows, too: in a background that repeats, a part of one would be a seam. */
function whole_columns({ width, height }: Size, density: number): number {
  const first = Math.round(width * density);
  const missing = (columns: number) => {
    const rows = (columns * height) / width;
    return Math.abs(rows - Math.round(rows));
  };
  let best = first;
  for (let columns = first; columns < first * 1.06; columns++) {
    if (missing(columns) < missing(best) - 0.01) best = columns;
  }
  return best;
}

/** The image as it was loaded, at whatever density it is shown. */
export const image_of = (source: TextureSource): unknown =>
  source instanceof VectorSource ? source.image : source.resource;
