import { image_checks } from '#app/images/image_checks.ts';
import { read_as_text } from '#app/utils/read_files.ts';
import { shown_url } from '#assets/resources/stand_ins.ts';
import { compressImageUrl, loadBitmap } from '../document/bitmaps.ts';
import { project } from '../document/paint_project.ts';
import { createRasterGroup } from '../document/raster_group.ts';
import { rasterOver } from '../document/render_items.ts';
import { MAX_VIEW_ZONE_SIZE } from '../document/selection.ts';
import { transformWithStrokes } from '../document/transform_items.ts';
import { paper } from '../geometry/paper_scope.ts';
import { painter_text } from '../painter_text.ts';
import { showToast } from '../store/toasts.ts';
import { blobOf, type Image, importSvg } from '../svg/import_svg.ts';

/** Ms. To take apart an SVG that is drawn more slowly would hold up the page: it comes in as a bitmap. */
const SLOW = 500;

async function readDrawable(text: string) {
  const { source, shown, time } = await image_checks().drawable_svg(text);
  const isSlow = time > SLOW;
  return { drawable: isSlow ? shown : source, isSlow };
}

/** The image of a frame. What the project shows as a bitmap may be slow. */
export const readStyle = async (url: string) => readImage(await blobOf(url), 'style', shown_url(url) !== url);

/**
 * Reads any image that the browser can show. A frame's own image is compressed already, and would lose a little
 * each time; only it can have a scene's background colour.
 */
export async function readImage(file: Blob, use: 'style' | 'import', mayBeSlow = use === 'import'): Promise<Image> {
  if (file.type.startsWith('image/svg')) {
    const text = await read_as_text(file);
    const { drawable, isSlow } = mayBeSlow ? await readDrawable(text) : { drawable: text, isSlow: false };
    const image = await importSvg(drawable, use === 'style' ? project.type : undefined);
    if (image.isFlattened || isSlow) showToast(painter_text('painter/upload_image/unknown_svg'));
    return image;
  }
  // A photo's other pixels could not be seen, and would cost time with every stroke over them.
  const image = await loadBitmap(file, use === 'import' ? MAX_VIEW_ZONE_SIZE : undefined);
  if (use === 'import') compressImageUrl(image.src);
  const area = new paper.Rectangle(0, 0, image.naturalWidth, image.naturalHeight);
  return { items: [createRasterGroup(rasterOver(area, image))], area, isBitmap: true };
}

/** Puts the image's centre on a point of the drawing, with `scale` units to each of its pixels. */
export function placeImage({ items, area }: Image, center: paper.Point, scale: number) {
  transformWithStrokes(items, new paper.Matrix().translate(center).scale(scale).translate(area.center.multiply(-1)));
  return items;
}
