import { ImageSource, Texture } from 'pixi.js';
import { load_image } from '#app/utils/images.ts';
import { VectorSource } from './vector_source.ts';

const is_vector = (url: string) => /^data:image\/svg|^(?!data:).*\.svg(\?|$)/.test(url);

/** As an image element a drawing runs no script and loads nothing, wherever it comes from. */
export async function texture_from_url(url: string): Promise<Texture> {
  const image = await load_image(url);
  if (is_vector(url)) return new VectorSource(image).texture();
  return new Texture({ source: new ImageSource({ resource: image, autoGenerateMipmaps: true }) });
}
