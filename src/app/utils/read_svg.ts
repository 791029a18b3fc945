/** Reading SVGs of which nobody knows who wrote them. */
import { parse_svg, SVG_NAMESPACE } from './svg.ts';
import { count_drawn } from './svg_cost.ts';
import { count_dashes, finest_dashes } from './svg_dashes.ts';

/** What an SVG may cost above its own elements, in simple shapes. More would keep the page busy for many seconds. */
const MOST_COPIES = 100_000;
const MOST_DASHES = 5_000_000;

/** Gives the root, and the text as browsers understand it. Throws for an SVG that the page would never finish drawing. */
export function read_svg(text: string) {
  let source = text;
  let root = parse_svg(source);
  if (!root.namespaceURI) {
    // Old programs leave it out.
    source = text.replace(/<svg\b/, `<svg xmlns="${SVG_NAMESPACE}"`);
    root = parse_svg(source);
  }
  if (count_drawn(root).cost - root.querySelectorAll('*').length > MOST_COPIES)
    throw new Error('The SVG repeats too many elements.');
  if (count_dashes(source, root) > MOST_DASHES) throw new Error('The SVG has too many dashes.');
  return { root, source };
}

/** Only these, or what may stand for them, are reasons to read an SVG before it is drawn, and most have none. */
const HAS_REFERENCES = /<(\w+:)?(use|textPath)\b|url\(|data:image\/svg|blur\(|shadow\(|[&\\]/i;
/** A few layers are no reason. */
const MANY_LAYERS = 1000;
const may_have_many_layers = (text: string) => (text.match(/opacity|blend-mode/gi)?.length ?? 0) > MANY_LAYERS;
/** Nor is a text that a person could have written. */
const MOST_LETTERS = 1_000_000;
const has_dashes = (text: string) => finest_dashes(text) < Infinity;
const HAS_NAMESPACE = /\sxmlns\s*=\s*["']http:\/\/www\.w3\.org\/2000\/svg["']/;

/** The text with which every browser draws the SVG. Throws like `read_svg`. */
export const drawable_svg = (text: string) =>
  text.length > MOST_LETTERS ||
  HAS_REFERENCES.test(text) ||
  !HAS_NAMESPACE.test(text) ||
  may_have_many_layers(text) ||
  has_dashes(text)
    ? read_svg(text).source
    : text;
