import { ImageSource, Texture } from 'pixi.js';
import { load_undecoded } from '#app/utils/load_undecoded.ts';
import { shown_url } from '#assets/resources/stand_ins.ts';
import type { Size } from '#document/project_document.ts';
import { MAX_SIDE, VectorSource } from './vector_source.ts';

const is_vector = (url: string) => /^data:image\/svg|^(?!data:).*\.svg(\?|$)/.test(url);

/** The stage has less than a tenth. To give more to the graphics card, or to what stands in for it, takes seconds. */
const MOST_PIXELS = 16_000_000;

/** Away from the page's thread, which would decode such an image each time that it needs its pixels. */
async function shrunken(url: string, { width, height }: Size) {
  const factor = MAX_SIDE / Math.max(width, height);
  const file = await (await fetch(url)).blob();
  const [resizeWidth, resizeHeight] = [width, height].map((side) => Math.max(1, Math.round(side * factor)));
  return createImageBitmap(file, { resizeWidth, resizeHeight, resizeQuality: 'low' });
}

/** As an image element a drawing runs no script and loads nothing, wherever it comes from. */
export async function texture_from_url(stored_url: string): Promise<Texture> {
  const url = shown_url(stored_url);
  const image = await load_undecoded(url);
  const size = { width: image.naturalWidth, height: image.naturalHeight };
  if (is_vector(url)) {
    // WebGL takes no drawing that leaves its size to the element, as many do.
    return new VectorSource(Object.assign(image, size)).texture();
  }
  if (size.width * size.height > MOST_PIXELS) return new VectorSource(await shrunken(url, size), size).texture();
  return new Texture({ source: new ImageSource({ resource: image, autoGenerateMipmaps: true }) });
}
