import { href_of } from '#app/utils/svg.ts';
import { createCustomGroup, createPointTextGroup } from '../document/item_kinds.ts';
import { createRasterGroup } from '../document/raster_group.ts';
import { limitScale, rasterOver, renderItems } from '../document/render_items.ts';
import { MAX_VIEW_ZONE_SIZE } from '../document/selection.ts';
import { transformWithStrokes } from '../document/transform_items.ts';
import { fontOf, fontStack } from '../fonts/painter_fonts.ts';
import { paper } from '../geometry/paper_scope.ts';
import { asPath, type VectorItem } from '../geometry/path_operations.ts';
import { boxMatrix, listMatrix, readPaint, referenced, toMatrix } from './read_paint.ts';

const CONTAINERS = ['svg', 'g', 'a', 'switch'];
/** Bitmap pixels per pixel of the SVG, for a group that becomes a bitmap. */
const SHARPNESS = 2;

/** The marks that the painter, today's or the older one, leaves on an element. A file may hold anything there. */
function marksOf(node: Element): Record<string, unknown> {
  try {
    return { ...JSON.parse(node.getAttribute('data-paper-data') ?? '{}') };
  } catch {
    return {};
  }
}

/**
 * Turns a laid-out SVG into the painter's kinds of items, in the SVG's pixels. Styles, units and transforms are the
 * browser's, so that style sheets, inheritance and view boxes mean what they mean on the stage.
 */
export class SvgReader {
  /** Of a scene's background rectangle, which is no item. */
  backgroundColor?: string;
  /** Bitmaps that were drawn while reading. They hold a canvas, and have no URL yet. */
  readonly drawnRasters: paper.Raster[] = [];
  private readonly toPixels: paper.Matrix;
  private readonly images: ReadonlyMap<string, HTMLImageElement>;
  private readonly isScene: boolean;
  private readonly isOwn: boolean;
  /** The older painter wrote no version. Newer files may still carry its marks, which then mean nothing. */
  private readonly isLegacy: boolean;

  /** `images` holds the bitmaps by their `href`. `isOwn` tells that the painter, today's or the older one, wrote it. */
  constructor(svg: SVGSVGElement, images: ReadonlyMap<string, HTMLImageElement>, isScene: boolean, isOwn: boolean) {
    const { left, top } = svg.getBoundingClientRect();
    this.toPixels = new paper.Matrix().translate(-left, -top);
    this.images = images;
    this.isScene = isScene;
    this.isOwn = isOwn;
    this.isLegacy = marksOf(svg).version === undefined;
  }

  readChildren(node: Element): paper.Item[] {
    const children = [...node.children].filter((child) => 'getScreenCTM' in child) as SVGGraphicsElement[];
    if (node.localName !== 'switch') return children.flatMap((child) => this.read(child));
    const chosen = children.find((child) => !child.hasAttribute('requiredExtensions'));
    return chosen ? this.read(chosen) : [];
  }

  private read(node: SVGGraphicsElement): paper.Item[] {
    const style = getComputedStyle(node);
    const marks = marksOf(node);
    // Images of texts are there for the stage, which has none of the fonts.
    if (style.display === 'none' || marks.shouldDelete || marks.IS_TEXT_RASTER) return [];
    const matrix = toMatrix(node.getScreenCTM()).prepend(this.toPixels);
    if (!matrix.isInvertible()) return [];
    const isContainer = CONTAINERS.includes(node.localName);
    const content = isContainer ? this.readChildren(node) : this.readLeaf(node, style, marks, matrix);
    const [first] = content;
    if (!first) return [];

    const mask = readClip(node, style, matrix);
    let item = mask || content.length > 1 ? createCustomGroup(mask ? [mask, ...content] : content) : first;
    if (this.isLegacy && marks.CLIP_GROUP) item = this.toBitmap(item);
    // The opacity of a text or a bitmap is that of the item inside its group.
    const faded = item.data.isRasterGroup ? item.firstChild.lastChild : item.data.isPointTextGroup && item.firstChild;
    (faded || item).opacity *= Number(style.opacity);
    if (style.mixBlendMode !== 'normal') item.blendMode = style.mixBlendMode;
    if (Number.isFinite(marks.selectedRotationAngle)) item.data.selectedRotationAngle = marks.selectedRotationAngle;
    return [item];
  }

  private toBitmap(item: paper.Item) {
    const area = item.strokeBounds;
    if (area.isEmpty()) return item;
    const raster = rasterOver(area, renderItems([item], area, limitScale(SHARPNESS, area, MAX_VIEW_ZONE_SIZE)));
    this.drawnRasters.push(raster);
    return createRasterGroup(raster);
  }

  private readLeaf(
    node: SVGGraphicsElement,
    style: CSSStyleDeclaration,
    marks: Record<string, unknown>,
    matrix: paper.Matrix,
  ): paper.Item[] {
    const isOwnText = node.localName === 'text' && this.isOwn;
    if (style.visibility !== 'visible' && !isOwnText) return [];
    let items: paper.Item[] = [];
    if (node.localName === 'text') items = readTexts(node as SVGTextElement, isOwnText);
    else if (node.localName === 'image') items = this.readImage(node as SVGImageElement);
    else {
      const shape = readShape(node);
      if (!shape) return [];
      const hasPlainPaint = !style.fill.startsWith('url') && !style.stroke.startsWith('url');
      const item = hasPlainPaint && isSimilarity(matrix) && marks.name !== 'hot_1' ? shape : asPath(shape);
      readPaint(node, style, item);
      if (marks.brushShape === 'rect') item.data.brushShape = 'rect';
      const { originStrokeWidth: width } = marks;
      if (this.isLegacy && typeof width === 'number' && width > 0 && Number.isFinite(width)) item.strokeWidth = width;
      if (this.isScene && (marks.isBackgroundPlaceholder || marks.isBackgroundRect)) {
        this.backgroundColor ??= item.fillColor?.toCSS(true);
      } else if (item.fillColor || item.strokeColor) items = [item];
    }
    transformWithStrokes(items, matrix);
    return items;
  }

  private readImage(node: SVGImageElement): paper.Item[] {
    const image = this.images.get(href_of(node));
    if (!image) return [];
    const raster = new paper.Raster(image);
    const width = node.hasAttribute('width') ? node.width.baseVal.value : raster.width;
    const height = node.hasAttribute('height') ? node.height.baseVal.value : raster.height;
    const scale = [width / raster.width, height / raster.height];
    const fit = node.getAttribute('preserveAspectRatio') === 'none' ? scale : scale.map(() => Math.min(...scale));
    raster.matrix = new paper.Matrix()
      .translate(node.x.baseVal.value + width / 2, node.y.baseVal.value + height / 2)
      .scale(fit[0] ?? 1, fit[1] ?? 1);
    return width > 0 && height > 0 ? [createRasterGroup(raster)] : [];
  }
}

/** It turns, mirrors and scales evenly, so that a rectangle with round corners stays one. */
function isSimilarity({ a, b, c, d }: paper.Matrix) {
  const area = Math.abs(a * d - b * c);
  return Math.abs(a * a + b * b - area) + Math.abs(c * c + d * d - area) < area / 500;
}

/** Only rectangles stay shapes: their corners can be rounded. */
function readShape(node: Element): VectorItem | undefined {
  const length = (name: string) => (node as unknown as Record<string, SVGAnimatedLength>)[name]?.baseVal.value ?? 0;
  const point = (x: string, y: string) => new paper.Point(length(x), length(y));
  const radius = () =>
    new paper.Size(length(node.hasAttribute('rx') ? 'rx' : 'ry'), length(node.hasAttribute('ry') ? 'ry' : 'rx'));
  const withLength = (path: paper.PathItem) => (path.isEmpty(true) ? undefined : path);
  switch (node.localName) {
    case 'path':
      return withLength(paper.PathItem.create(node.getAttribute('d') ?? ''));
    case 'rect': {
      const area = new paper.Rectangle(point('x', 'y'), new paper.Size(length('width'), length('height')));
      if (area.width <= 0 || area.height <= 0) return undefined;
      const shape = new paper.Shape.Rectangle(area, radius());
      const corner = shape.radius as paper.Size;
      return Math.abs(corner.width - corner.height) < 0.01 ? shape : asPath(shape);
    }
    case 'circle':
      return new paper.Path.Circle(point('cx', 'cy'), length('r'));
    case 'ellipse':
      return new paper.Path.Ellipse({ center: point('cx', 'cy'), radius: radius() });
    case 'line':
      return new paper.Path.Line(point('x1', 'y1'), point('x2', 'y2'));
    case 'polygon':
    case 'polyline': {
      const segments = [...(node as SVGPolygonElement).points].map(({ x, y }) => [x, y]);
      return withLength(new paper.Path({ segments, closed: node.localName === 'polygon' }));
    }
    default:
      return undefined;
  }
}

/** Drawing programs keep the spaces between words: a sign says "ONE  WAY". */
function shownText(line: SVGTextElement | SVGTSpanElement) {
  const keepsSpaces = getComputedStyle(line).whiteSpace.startsWith('pre');
  const text = (line.textContent ?? '').replace(keepsSpaces ? /\s/g : /\s+/g, ' ');
  return keepsSpaces ? text.trimEnd() : text.trim();
}

/** The painter writes one span for each line of a text. In other files each placed span is a text of its own. */
function readTexts(node: SVGTextElement, isOwnText: boolean): paper.Item[] {
  const spans = [...node.querySelectorAll<SVGTSpanElement>(':scope > tspan[x], :scope > tspan[y]')];
  const lines = spans.length ? spans : [node];
  const create = (span: SVGTextPositioningElement, content: string) => {
    const style = getComputedStyle(span);
    const fontSize = Number.parseFloat(style.fontSize);
    const font = fontOf(style);
    const start = (name: 'x' | 'y') => (span[name].baseVal[0] ?? node[name].baseVal[0])?.value ?? 0;
    const text = new paper.PointText({
      point: isOwnText ? [start('x'), start('y')] : span.getStartPositionOfChar(0),
      content,
      fontSize,
      fontFamily: font ? fontStack(font) : style.fontFamily,
      // The library writes a slant only from here.
      fontWeight: style.fontStyle === 'normal' ? style.fontWeight : `italic ${style.fontWeight}`,
      leading: fontSize * 1.2,
    });
    readPaint(node, style, text);
    // Letters on a curve are spans of their own, each turned.
    if (!isOwnText) text.rotate(span.getRotationOfChar(0), text.point);
    return createPointTextGroup(text);
  };
  if (isOwnText) return [create(node, lines.map((line) => line.textContent).join('\n'))];
  return lines
    .filter((line) => line.getNumberOfChars() > 0 && line.textContent?.trim())
    .map((line) => create(line, shownText(line)));
}

function readClip(node: SVGGraphicsElement, style: CSSStyleDeclaration, matrix: paper.Matrix) {
  const clip = referenced(node, style.clipPath) as SVGClipPathElement | null;
  if (clip?.localName !== 'clipPath') return undefined;
  const collect = (parent: Element): paper.PathItem[] =>
    [...parent.children].flatMap((child) => {
      if (!('getScreenCTM' in child)) return [];
      const shape = readShape(child);
      const paths = shape ? [asPath(shape).set({ fillRule: getComputedStyle(child).clipRule })] : collect(child);
      for (const path of paths) path.transform(listMatrix((child as SVGGraphicsElement).transform));
      return paths;
    });
  const [first, ...others] = collect(clip);
  const mask = others.length ? first?.unite(others, { insert: false }) : first;
  if (!mask) return undefined;
  if (clip.getAttribute('clipPathUnits') === 'objectBoundingBox') mask.transform(boxMatrix(node));
  mask.transform(matrix.appended(listMatrix(clip.transform)));
  mask.clipMask = true;
  return mask;
}
