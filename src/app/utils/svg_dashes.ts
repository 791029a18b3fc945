/** A line of a few hundred bytes may ask for millions of dashes. */
const DASHES = /dasharray\s*[=:]\s*["']?\s*([\d.,\se+-]+)/gi;

/** The length of the shortest pattern of dashes that the text of an SVG has; infinite without any. */
export const finest_dashes = (text: string) =>
  [...text.matchAll(DASHES)]
    .map(([, list = '']) => list.split(/[\s,]+/).reduce((sum, number) => sum + (Number.parseFloat(number) || 0), 0))
    .reduce((least, length) => (length > 0 ? Math.min(least, length) : least), Infinity);

const LINES = 'path, line, polyline, polygon, rect, circle, ellipse';
/** No line is longer than this many times all the numbers that describe it. */
const ROUND = 7;

function length_of(line: Element) {
  const stated = Number(line.getAttribute('pathLength'));
  if (stated > 0) return stated;
  if (line.localName === 'path') return (line as SVGPathElement).getTotalLength();
  const places = ['points', 'x1', 'y1', 'x2', 'y2', 'width', 'height', 'r', 'rx', 'ry'];
  const numbers = places.flatMap((name) => line.getAttribute(name)?.match(/[\d.]+(e\+?\d+)?/gi) ?? []);
  return ROUND * numbers.reduce((sum, number) => sum + Number.parseFloat(number), 0);
}

/** How many dashes an SVG would have if those of all its lines were as short as the shortest. */
export function count_dashes(text: string, root: Element) {
  const finest = finest_dashes(text);
  if (finest === Infinity) return 0;
  return [...root.querySelectorAll(LINES)].reduce((sum, line) => sum + length_of(line), 0) / finest;
}
