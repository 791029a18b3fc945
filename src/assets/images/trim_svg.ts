import { image_checks, with_size } from '#app/images/image_checks.ts';
import { read_as_text } from '#app/utils/read_files.ts';
import { load_svg, parse_svg, SVG_NAMESPACE } from '#app/utils/svg.ts';

/** Px of the longer side, in which the drawing is looked for. */
const SAMPLE = 512;
/** Of the page: a drawing that fills it so far keeps it, with the margin that its author has given it. */
const FULL = 0.8;

type Area = { x: number; y: number; width: number; height: number };

/** The part of the image that is not transparent, in its own pixels and a little wider; nothing when all is. */
function drawn_area(image: HTMLImageElement): Area | undefined {
  const { naturalWidth, naturalHeight } = image;
  const scale = SAMPLE / Math.max(naturalWidth, naturalHeight);
  const [columns, rows] = [naturalWidth, naturalHeight].map((side) => Math.ceil(side * scale)) as [number, number];
  const context = new OffscreenCanvas(columns, rows).getContext('2d', { willReadFrequently: true });
  context?.drawImage(image, 0, 0, naturalWidth * scale, naturalHeight * scale);
  const { data = [] } = context?.getImageData(0, 0, columns, rows) ?? {};
  let [left, top, right, bottom] = [columns, rows, 0, 0];
  for (let at = 3; at < data.length; at += 4) {
    if (!data[at]) continue;
    const [x, y] = [((at - 3) / 4) % columns, Math.floor(at / 4 / columns)];
    [left, right] = [Math.min(left, x), Math.max(right, x + 1)];
    [top, bottom] = [Math.min(top, y), Math.max(bottom, y + 1)];
  }
  if (right === 0) return undefined;
  const start = { x: Math.max(0, left - 1) / scale, y: Math.max(0, top - 1) / scale };
  const end = { x: Math.min(naturalWidth, (right + 1) / scale), y: Math.min(naturalHeight, (bottom + 1) / scale) };
  return { ...start, width: end.x - start.x, height: end.y - start.y };
}

/** The same drawing on a page that ends where the area does. What counts in parts of the old page still does. */
function cut_page(svg: string, { x, y, width, height }: Area, page: { width: number; height: number }) {
  const drawing = parse_svg(svg);
  const outer = drawing.ownerDocument.createElementNS(SVG_NAMESPACE, 'svg');
  const set = (node: Element, values: object) => {
    for (const [name, value] of Object.entries(values)) node.setAttribute(name, String(value));
  };
  set(outer, { width, height, viewBox: `${x} ${y} ${width} ${height}` });
  // On the outermost page these say nothing.
  set(drawing, { x: 0, y: 0, ...page });
  for (const side of ['width', 'height']) drawing.style.removeProperty(side);
  // Only the outermost page turns about its middle. Many icons are mirrored there.
  drawing.style.transformOrigin = `${page.width / 2}px ${page.height / 2}px`;
  drawing.replaceWith(outer);
  outer.append(drawing);
  return new XMLSerializer().serializeToString(outer);
}

/** Clip art often stands somewhere on a large empty page, which would be the sprite's size. Other images stay as they are. */
export async function trim_svg(file: Blob): Promise<Blob> {
  if (file.type !== 'image/svg+xml') return file;
  try {
    const { source, shown } = await image_checks().drawable_svg(await read_as_text(file));
    const image = await load_svg(with_size(shown));
    const { naturalWidth: width, naturalHeight: height } = image;
    const area = drawn_area(image);
    if (!area || area.width * area.height > FULL * width * height) return file;
    return new Blob([cut_page(source, area, { width, height })], { type: file.type });
  } catch (error) {
    console.warn('An SVG keeps its page', error);
    return file;
  }
}
