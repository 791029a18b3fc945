import { ImageSource, Texture } from 'pixi.js';
import { load_image } from '#app/utils/images.ts';
import { VectorSource } from './vector_source.ts';

const is_vector = (url: string) => /^data:image\/svg|^(?!data:).*\.svg(\?|$)/.test(url);

/** The stage has less than a tenth. To give more to the graphics card, or to what stands in for it, takes seconds. */
const MOST_PIXELS = 16_000_000;

/** As an image element a drawing runs no script and loads nothing, wherever it comes from. */
export async function texture_from_url(url: string): Promise<Texture> {
  const image = await load_image(url);
  const is_large = image.naturalWidth * image.naturalHeight > MOST_PIXELS;
  if (is_vector(url) || is_large) return new VectorSource(image).texture();
  return new Texture({ source: new ImageSource({ resource: image, autoGenerateMipmaps: true }) });
}
