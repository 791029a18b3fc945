import { load_undecoded } from '#app/utils/load_undecoded.ts';
import { escape_xml } from '#app/utils/texts.ts';
import { open_document } from '../open_document.ts';

/**
 * Makes a photograph a costume that is seen whole at the scale of its actor, in percent: an SVG image of that size. The
 * photograph in it keeps its pixels, so that it is sharp on a full screen.
 */
export async function fit_costume(image: string, scale: number): Promise<string> {
  if (!image || image.startsWith('data:image/svg')) return image;
  const { naturalWidth, naturalHeight } = await load_undecoded(image);
  const { width, height } = open_document().size;
  const factor = (Math.min(width / naturalWidth, height / naturalHeight) * 100) / scale;
  if (factor >= 1) return image;
  const fitted = (side: number) => Math.max(1, Math.round(side * factor));
  const size = `width="${fitted(naturalWidth)}" height="${fitted(naturalHeight)}"`;
  const photo = `<image ${size} preserveAspectRatio="none" href="${escape_xml(image)}"/>`;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" ${size}>${photo}</svg>`;
  return `data:image/svg+xml;base64,${btoa(svg)}`;
}
