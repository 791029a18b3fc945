import { area_of_view } from './svg_extent.ts';

const DASHES = /dasharray\s*[=:]\s*["']?\s*([\d.,\se+-]+)/gi;
const WIDTHS = /stroke-width\s*[=:]\s*["']?\s*([\d.]+)/gi;
const DASHES_PER_SHAPE = 50;
/** A line with more letters than this may cross itself everywhere. */
const LONG = 5000;
const LETTERS_PER_CORNER = 10;
/** For each time that a long line goes through the whole drawing. */
const CROSSING = 16;
/** The outline of a stroke goes there and back, and around each corner. */
const STROKE = 4;
const HAS_STROKE = /stroke\s*[=:]\s*["']?\s*(?!none)[^"'\s]/i;

const LINES = /^(path|line|polyline|polygon|rect|circle|ellipse)$/;
const PLACES = ['points', 'x1', 'y1', 'x2', 'y2', 'width', 'height', 'r', 'rx', 'ry'];
/** No line is longer than this many times all the numbers that describe it. */
const ROUND = 7;

function length_of(line: Element) {
  if (line.localName === 'path') return (line as SVGPathElement).getTotalLength();
  const numbers = PLACES.flatMap((name) => line.getAttribute(name)?.match(/[\d.]+(e\+?\d+)?/gi) ?? []);
  return ROUND * numbers.reduce((sum, number) => sum + Number.parseFloat(number), 0);
}

/** The length of the shortest pattern of dashes that the text of an SVG has; infinite without any. */
const finest_dashes = (text: string) =>
  [...text.matchAll(DASHES)]
    .map(([, list = '']) => list.split(/[\s,]+/).reduce((sum, number) => sum + (Number.parseFloat(number) || 0), 0))
    .reduce((least, length) => (length > 0 ? Math.min(least, length) : least), Infinity);

/**
 * Gives what a line takes beside a simple shape, as if it were drawn with the finest dashes and the widest stroke of the
 * whole drawing: a few hundred bytes may ask for millions of dashes.
 */
export function line_reader(root: Element, text: string) {
  const finest = finest_dashes(text);
  const side = Math.sqrt(area_of_view(root)) || 1000;
  const crossing = HAS_STROKE.test(text) ? STROKE * CROSSING : CROSSING;
  const widest = [...text.matchAll(WIDTHS)].reduce((most, [, width]) => Math.max(most, Number(width)), 0);
  return (line: Element) => {
    const letters = (line.getAttribute('d') ?? line.getAttribute('points') ?? '').length;
    if (!LINES.test(line.localName) || (finest === Infinity && letters < LONG)) return 0;
    const length = length_of(line);
    const dashes = (Number(line.getAttribute('pathLength')) || length) / finest;
    const width = (letters / LETTERS_PER_CORNER) * Math.min(widest, side);
    return dashes / DASHES_PER_SHAPE + (letters < LONG ? 0 : (crossing * (length + width)) / side);
  };
}
