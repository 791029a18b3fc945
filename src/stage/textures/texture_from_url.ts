import { ImageSource, Texture } from 'pixi.js';
import { load_image } from '#app/utils/images.ts';

/** As an image element a drawing runs no script and loads nothing, wherever it comes from. */
export async function texture_from_url(url: string): Promise<Texture> {
  const image = await load_image(url);
  return new Texture({ source: new ImageSource({ resource: image, autoGenerateMipmaps: true }) });
}
