import { ImageSource, Rectangle, Texture, type TextureSource } from 'pixi.js';
import type { Size } from '#document/project_document.ts';

/** The pixels of a vector drawing. It can be drawn at any density, and is as large on the stage at each. */
export class VectorSource extends ImageSource {
  /** As it was loaded. */
  readonly image: HTMLImageElement;
  readonly own_size: Size;

  constructor(image: HTMLImageElement) {
    super({ resource: image, autoGenerateMipmaps: true });
    this.image = image;
    this.own_size = { width: this.width, height: this.height };
  }

  /** Its frame stays exact where the last row of pixels is not full. */
  texture() {
    const { width, height } = this.own_size;
    return new Texture({ source: this, frame: new Rectangle(0, 0, width, height) });
  }

  /** With so many pixels for each of its own, as near as whole columns allow. */
  draw_at(wanted_density: number) {
    const { width, height } = this.own_size;
    const columns = Math.round(width * wanted_density);
    const density = columns / width;
    const canvas = document.createElement('canvas');
    canvas.width = columns;
    canvas.height = Math.ceil(height * density);
    canvas.getContext('2d')?.drawImage(this.image, 0, 0, columns, height * density);
    this.resource = canvas;
    this.resize(width, canvas.height / density, density);
  }
}

/** The image as it was loaded, at whatever density it is shown. */
export const image_of = (source: TextureSource): unknown =>
  source instanceof VectorSource ? source.image : source.resource;
