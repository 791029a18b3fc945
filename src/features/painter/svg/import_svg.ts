import { href_of } from '#app/utils/svg.ts';
import { createContext, decodeImage, encodeCanvas, loadBitmap } from '../document/bitmaps.ts';
import { createCustomGroup, isCustomGroup, textsIn } from '../document/item_kinds.ts';
import { createRasterGroup } from '../document/raster_group.ts';
import { limitScale, rasterOver, renderItems, sharpScale } from '../document/render_items.ts';
import { MAX_VIEW_ZONE_SIZE } from '../document/selection.ts';
import { loadFontsOf } from '../fonts/load_font.ts';
import { paper } from '../geometry/paper_scope.ts';
import { checkLength, expandUses, fixSize } from './normalize_svg.ts';
import { inSandbox, parseSafeSvg } from './sanitize_svg.ts';
import { SvgReader } from './svg_reader.ts';

/** An image as items, in its own pixels. */
export type Image = {
  items: paper.Item[];
  /** From the origin to the image's size. */
  area: paper.Rectangle;
  backgroundColor?: string;
  /** An SVG that could not be taken apart without changing its look, and has become one bitmap. */
  isFlattened?: boolean;
  /** Not an SVG. */
  isBitmap?: boolean;
};

/** Side of the two small renderings that are compared. */
const SAMPLE_SIZE = 160;
/** A pixel counts as different from this distance in one channel, and an image from this share of such pixels. */
const CHANNEL_TOLERANCE = 32;
const PIXEL_TOLERANCE = 0.01;
/** A gradient that is shaded a little otherwise is no spot, and not worth the drawing's parts. */
const SPOT_TOLERANCE = 64;

/** `shownAs` tells where the project shows the image already. */
export async function importSvg(text: string, shownAs?: 'SPRITE' | 'SCENE'): Promise<Image> {
  const isScene = shownAs === 'SCENE';
  const svg = parseSafeSvg(text);
  const isOwn = svg.getAttribute('isFromTavlonPainter') === 'true' || svg.querySelector('[data-paper-data]') !== null;
  // The painter writes a drawing as one group, which is none of the user's.
  const hasLayer = svg.matches('[isFromTavlonPainter=true]:has(> g:only-child)');
  const images = await loadImages(svg);
  const { original, drawnRasters, ...imported } = inSandbox(svg, (laidOut) => {
    const { width, height } = fixSize(laidOut, shownAs !== undefined);
    // An expanded `use` is a group, which the browser ignores inside a clip path.
    const original = new XMLSerializer().serializeToString(laidOut);
    const reader = new SvgReader(laidOut, images, isScene, isOwn);
    let items: paper.Item[] | undefined;
    try {
      expandUses(laidOut);
      checkLength(laidOut, text.length);
      items = reader.readChildren((hasLayer && laidOut.firstElementChild) || laidOut);
    } catch (error) {
      // A foreign drawing becomes a bitmap.
      if (isOwn) throw error;
    }
    const area = new paper.Rectangle(0, 0, width, height);
    return { items, area, backgroundColor: reader.backgroundColor, original, drawnRasters: reader.drawnRasters };
  });
  for (const raster of drawnRasters) raster.image = await loadBitmap(await encodeCanvas(raster.canvas));
  const { items: read, area } = imported;
  if (isOwn && read) {
    await loadFontsOf(textsIn(read));
    return { ...imported, items: unwrap(read, hasLayer ? 0 : 1) };
  }
  const items = read && unwrap(read, Infinity).flatMap((item) => (isScene ? item : confine(item, area)));
  const image = await decodeImage(new Blob([original], { type: 'image/svg+xml' }));
  URL.revokeObjectURL(image.src);
  if (items && looksAlike(items, area, image)) return { items, area };
  const canvas = drawImage(image, area, limitScale(sharpScale(4, area), area, MAX_VIEW_ZONE_SIZE));
  const raster = rasterOver(area, await loadBitmap(await encodeCanvas(canvas)));
  return { items: [createRasterGroup(raster)], area, isFlattened: true };
}

/** A bitmap that cannot be read is left out, as the browser leaves it out. */
async function loadImages(svg: SVGSVGElement) {
  const images = new Map<string, HTMLImageElement>();
  const hrefs = new Set([...svg.querySelectorAll('image')].map(href_of).filter((href) => href.startsWith('data:')));
  await Promise.allSettled([...hrefs].map(async (href) => images.set(href, await loadBitmap(await blobOf(href)))));
  return images;
}

export const blobOf = async (dataURL: string) => (await fetch(dataURL)).blob();

/** Takes off the groups around everything, so that the parts can be picked and erased. */
function unwrap(items: paper.Item[], depth: number): paper.Item[] {
  const [only, ...others] = items;
  if (!only || others.length || depth === 0 || !isCustomGroup(only) || only.opacity < 1) return items;
  const mask = only.firstChild.clipMask ? (only.firstChild as paper.PathItem) : undefined;
  const members = only.children.slice(mask ? 1 : 0);
  // Many programs clip everything to the page, which takes nothing away.
  const isIdle = (clip: paper.PathItem) =>
    Math.abs((clip as paper.Path).area) > clip.bounds.area * 0.999 &&
    members.every(({ strokeBounds }) => clip.bounds.expand(1).contains(strokeBounds));
  return mask && !isIdle(mask) ? items : unwrap(members, depth - 1);
}

/** What reaches beyond the image's edge did not show, and must not begin to. */
function confine(item: paper.Item, area: paper.Rectangle): paper.Item[] {
  if (area.expand(2).contains(item.strokeBounds)) return [item];
  if (!area.intersects(item.strokeBounds)) return [];
  return [createCustomGroup([new paper.Path.Rectangle({ rectangle: area, clipMask: true }), item])];
}

function drawImage(image: CanvasImageSource, area: paper.Rectangle, scale: number) {
  const [width, height] = [Math.round(area.width * scale) || 1, Math.round(area.height * scale) || 1];
  const context = createContext(width, height);
  context.drawImage(image, 0, 0, width, height);
  return context.canvas;
}

/** Filters, masks, patterns and markers have no items. Whether they matter is best told by looking. */
function looksAlike(items: paper.Item[], area: paper.Rectangle, original: HTMLImageElement) {
  const scale = limitScale(Infinity, area, SAMPLE_SIZE);
  // Drawn larger and then shrunk, so that the two ways of smoothing edges do not count.
  const [ours, theirs] = [renderItems(items, area, scale * 2), drawImage(original, area, scale * 2)].map((canvas) => {
    const context = createContext(Math.ceil(canvas.width / 2), Math.ceil(canvas.height / 2));
    context.fillStyle = 'grey';
    context.fillRect(0, 0, SAMPLE_SIZE, SAMPLE_SIZE);
    context.drawImage(canvas, 0, 0, context.canvas.width, context.canvas.height);
    return context.getImageData(0, 0, context.canvas.width, context.canvas.height);
  });
  if (!ours || !theirs) return false;
  const differs = (pixel: number, tolerance: number) =>
    [0, 1, 2].some((at) => Math.abs((ours.data[pixel * 4 + at] ?? 0) - (theirs.data[pixel * 4 + at] ?? 0)) > tolerance);
  const pixels = Array.from({ length: ours.data.length / 4 }, (_, pixel) => pixel);
  const different = pixels.filter((pixel) => differs(pixel, CHANNEL_TOLERANCE));
  // A line that is drawn a little otherwise is thin. A lost mask or arrowhead covers a square of pixels.
  const square = [0, 1, ours.width, ours.width + 1];
  const hasSpot = different.some((pixel) => square.every((step) => differs(pixel + step, SPOT_TOLERANCE)));
  return !hasSpot && different.length <= pixels.length * PIXEL_TOLERANCE;
}
