import { md5 } from 'js-md5';
import { href_of, SVG_NAMESPACE, XLINK_NAMESPACE } from '#app/utils/svg.ts';
import { bitmapDataURL } from '../document/bitmaps.ts';
import { findSelfOrAncestor, rastersIn, strokeBoundsOf, textsIn } from '../document/item_kinds.ts';
import { closeSeams } from '../document/pixel_strokes.ts';
import { isErasedOrClipped, isRasterGroup, visibleOutline } from '../document/raster_group.ts';
import { limitScale, onPixelsOf, rasterOver, renderItems, sharpScale } from '../document/render_items.ts';
import { paper } from '../geometry/paper_scope.ts';
import { subpaths } from '../geometry/path_operations.ts';

/** Side of an empty frame's image, in stage pixels. */
const EMPTY_SIZE = 75;
/** Pixels of a text's image per stage pixel: it stays sharp on a full screen. */
const TEXT_SHARPNESS = 2;
const MAX_BITMAP_SIDE = 4096;

/** A scene's image has a given area, whatever reaches beyond it: the stage would scale any other to cover it. */
export type Backdrop = { area: paper.Rectangle; color: string };

/**
 * Writes a drawing as an SVG in stage pixels, which the stage shows as a plain image and the painter can take apart
 * again. `ratio` is in drawing units per stage pixel; `center` is where the image's middle lies in the drawing.
 */
export async function exportFrameSvg(items: paper.Item[], ratio: number, backdrop?: Backdrop) {
  const layer = new paper.Group(items.map((item) => item.clone()));
  rasterizeErasedGroups(layer);
  const [bitmap] = rastersIn([layer]);
  addTextImages(layer, sharpScale(TEXT_SHARPNESS / ratio, layer.strokeBounds));
  closeSeams(layer);
  if (backdrop) {
    const data = { isBackgroundPlaceholder: true };
    layer.insertChild(0, new paper.Shape.Rectangle({ rectangle: backdrop.area, fillColor: backdrop.color, data }));
  }
  const side = EMPTY_SIZE * ratio;
  const drawn = strokeBoundsOf(layer.children) ?? new paper.Rectangle(-side / 2, -side / 2, side, side);
  const bounds = backdrop?.area ?? (bitmap ? onPixelsOf(bitmap.bounds, drawn, ratio) : drawn);
  const wholePixels = (length: number) => Math.max(1, Math.ceil(length / ratio - 0.01));
  const [width, height] = [wholePixels(bounds.width), wholePixels(bounds.height)];

  // A bitmap that is larger by a hair, since its scale was rounded, is blurred, too.
  const precision = bitmap ? 10 : 4;
  const written = layer.exportSVG({ embedImages: false, precision, processNode: closeCurves }) as SVGElement;
  // With gradients or masks the library puts the group into an `svg` element, after their definitions.
  const group = written.localName === 'svg' ? (written.lastElementChild as SVGElement) : written;
  group.prepend(...written.querySelectorAll(':scope > defs'));
  group.setAttribute('transform', `scale(${1 / ratio}) translate(${-bounds.left},${-bounds.top})`);
  await flattenImagesToDefs(group);

  const svg = createElement('svg', {
    width: `${width}px`,
    height: `${height}px`,
    isFromTavlonPainter: 'true',
    'data-paper-data': JSON.stringify({ version: '1.0' }),
  });
  svg.setAttributeNS('http://www.w3.org/2000/xmlns/', 'xmlns:xlink', XLINK_NAMESPACE);
  svg.append(group);
  // XML has no way to write these characters, and one of them pasted into a text would spoil the whole image.
  const text = new XMLSerializer().serializeToString(svg).replace(/[^\P{Cc}\t\n\r]|[\p{Cs}\ufffe\uffff]/gu, '');
  return {
    file: new Blob([text], { type: 'image/svg+xml' }),
    center: bounds.topLeft.add([(width * ratio) / 2, (height * ratio) / 2]),
  };
}

/**
 * The library writes steps from point to point, and their rounding adds up: a closing curve would end a hair beside the
 * path's start, where a thick stroke shows a spike. A closing line has no such end.
 */
function closeCurves({ item, node }: { item: paper.Item; node: SVGElement }) {
  if (!(item instanceof paper.PathItem)) return;
  const paths = subpaths(item);
  if (paths.some((path) => path.hasHandles())) node.setAttribute('d', paths.map(pathData).join(''));
}

const place = ({ x, y }: paper.Point) => `${Number(x.toFixed(3))},${Number(y.toFixed(3))}`;

const pathData = ({ segments, curves, closed }: paper.Path) =>
  [
    ...segments.slice(0, 1).map(({ point }) => `M${place(point)}`),
    ...curves.map((curve) =>
      curve.hasHandles() ? `C${curve.points.slice(1).map(place).join(' ')}` : `L${place(curve.point2)}`,
    ),
    closed ? 'z' : '',
  ].join('');

function createElement(name: string, attributes: Record<string, string>) {
  const node = document.createElementNS(SVG_NAMESPACE, name);
  for (const [key, value] of Object.entries(attributes)) node.setAttribute(key, value);
  return node;
}

/** SVG cannot erase. The new bitmap is made on the old one's pixel grid, so that nothing is blurred. */
function rasterizeErasedGroups(layer: paper.Item) {
  for (const raster of rastersIn([layer])) {
    const group = findSelfOrAncestor(raster, isRasterGroup);
    if (!group || !isErasedOrClipped(group)) continue;
    const { opacity } = raster;
    const matrix = raster.matrix.clone();
    const toPixels = matrix.inverted().prepend(new paper.Matrix().translate(raster.width / 2, raster.height / 2));
    raster.opacity = 1;
    group.transform(toPixels);
    const { topLeft, bottomRight } = visibleOutline(group).bounds.expand(-0.01);
    const area = new paper.Rectangle(topLeft.floor(), bottomRight.ceil());
    // A tiny image that is shown large gets enough pixels for the eraser's round edge.
    const sharpness = limitScale(Math.max(1, Math.round(Math.hypot(matrix.a, matrix.b))), area, MAX_BITMAP_SIDE);
    const flat = rasterOver(area, renderItems([group], area, sharpness));
    flat.transform(toPixels.inverted());
    flat.opacity = opacity;
    group.replaceWith(flat);
  }
}

/** An image cannot load fonts: each text is there twice, as a bitmap to see and hidden to edit. */
function addTextImages(layer: paper.Item, scale: number) {
  for (const text of textsIn([layer])) {
    const area = text.strokeBounds;
    const image = rasterOver(area, renderItems([text], area, limitScale(scale, area, MAX_BITMAP_SIDE)));
    image.data = { shouldDelete: true };
    image.insertBelow(text);
    text.visible = false;
  }
}

/** Embeds each bitmap once, however often it is used. */
async function flattenImagesToDefs(group: SVGElement) {
  const defs = createElement('defs', { defsFrom: 'TavlonPainter' });
  const ids = new Set<string>();
  for (const image of group.querySelectorAll('image')) {
    const href = await bitmapDataURL(href_of(image));
    const id = md5(href);
    const attributes = [...image.attributes].filter(({ localName }) => localName !== 'href');
    const use = createElement('use', Object.fromEntries(attributes.map(({ name, value }) => [name, value])));
    use.setAttributeNS(XLINK_NAMESPACE, 'xlink:href', `#${id}`);
    use.setAttribute('useFrom', 'TavlonPainter');
    image.replaceWith(use);
    if (ids.has(id)) continue;
    ids.add(id);
    const [width, height] = [use.getAttribute('width') ?? '', use.getAttribute('height') ?? ''];
    defs.append(createElement('image', { id, href, width, height }));
  }
  group.prepend(defs);
}
