import { paper } from '../geometry/paper_scope.ts';
import { rastersIn } from './item_kinds.ts';
import { closeSeams } from './pixel_strokes.ts';

/** Draws an area of the drawing on a new canvas, with `scale` pixels to the unit. The items are left as they are. */
export function renderItems(items: paper.Item[], area: paper.Rectangle, scale: number, background?: string) {
  const size = paper.Size.max(area.size.multiply(scale).round(), new paper.Size(1, 1));
  const content = new paper.Group({ children: items.map((item) => item.clone()), applyMatrix: false });
  for (const raster of rastersIn([content])) raster.smoothing = 'high';
  closeSeams(content);
  content.matrix = new paper.Matrix()
    .scale(size.width / area.width, size.height / area.height)
    .translate(area.point.multiply(-1));
  const sheet = new paper.Path.Rectangle({ point: [0, 0], size, fillColor: background });
  const image = new paper.Group([sheet.clone(), sheet, content]);
  image.clipped = true;
  return image.rasterize({ resolution: 72, insert: false }).canvas;
}

/**
 * The area in whole pixels of such a size, begun a little earlier: a bitmap whose pixels lie between those of the whole
 * image is blurred.
 */
export function onPixelsOf(bitmap: paper.Rectangle, area: paper.Rectangle, pixel: number) {
  const whole = (length: number) => Math.ceil(length / pixel - 0.01) * pixel;
  const { left, top } = bitmap;
  const corner = new paper.Point(left - whole(left - area.left), top - whole(top - area.top));
  const { width, height } = new paper.Rectangle(corner, area.bottomRight);
  return new paper.Rectangle(corner, new paper.Size(whole(width), whole(height)));
}

/** The scale, or a smaller one at which the area is at most `maxSide` pixels wide and high. */
export const limitScale = (scale: number, area: paper.Rectangle, maxSide: number) =>
  Math.min(scale, maxSide / Math.max(area.width, area.height));

/** The scale, or a larger one for a small drawing, which may be shown enlarged: its longer side gets enough pixels. */
export const sharpScale = (scale: number, area: paper.Rectangle) => Math.max(scale, limitScale(Infinity, area, 400));

/** A raster that shows an area's pixels in that place. */
export function rasterOver(area: paper.Rectangle, image: HTMLCanvasElement | HTMLImageElement) {
  const raster = new paper.Raster(image);
  raster.matrix = new paper.Matrix()
    .translate(area.center)
    .scale(area.width / raster.width, area.height / raster.height);
  return raster;
}
