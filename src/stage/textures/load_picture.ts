import { ImageSource, Texture } from 'pixi.js';

/** As an image element a drawing runs no script and loads nothing, wherever it comes from. */
export async function load_picture(url: string): Promise<Texture> {
  const image = new Image();
  image.crossOrigin = 'anonymous'; // else its pixels may not be used
  image.src = url;
  await image.decode();
  return new Texture({ source: new ImageSource({ resource: image, autoGenerateMipmaps: true }) });
}
