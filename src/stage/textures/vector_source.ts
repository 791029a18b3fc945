import { ImageSource, Rectangle, Texture, type TextureSource } from 'pixi.js';

/** The pixels of a vector drawing. It can be drawn at any density, and is as large on the stage at each. */
export class VectorSource extends ImageSource {
  /** In its own size. */
  readonly image: HTMLImageElement;
  private readonly own_width: number;
  private readonly own_height: number;

  constructor(image: HTMLImageElement) {
    super({ resource: image, autoGenerateMipmaps: true });
    this.image = image;
    this.own_width = this.width;
    this.own_height = this.height;
  }

  /** Its frame stays exact where the last row of pixels is not full. */
  texture() {
    return new Texture({ source: this, frame: new Rectangle(0, 0, this.own_width, this.own_height) });
  }

  /** In its own pixels. */
  get area() {
    return this.own_width * this.own_height;
  }

  draw_at(wanted_density: number) {
    const columns = Math.round(this.own_width * wanted_density);
    const density = columns / this.own_width;
    if (density === 1) {
      this.resource = this.image;
      this.resize(this.own_width, this.own_height, 1);
      return;
    }
    const canvas = document.createElement('canvas');
    canvas.width = columns;
    canvas.height = Math.ceil(this.own_height * density);
    canvas.getContext('2d')?.drawImage(this.image, 0, 0, columns, this.own_height * density);
    this.resource = canvas;
    this.resize(this.own_width, canvas.height / density, density);
  }
}

/** The image as it was loaded, at whatever density it is shown. */
export const image_of = (source: TextureSource): unknown =>
  source instanceof VectorSource ? source.image : source.resource;
