/** Reading SVGs of which nobody knows who wrote them. */
import { type ImageBudget, image_budget } from './image_budget.ts';
import { parse_svg, SVG_NAMESPACE } from './svg.ts';
import { count_drawn } from './svg_cost.ts';

/** Drawings by people have a tenth. To read more takes longer than anything else here. */
const MOST_TAGS = 200_000;

/** Gives the root, and the text as browsers understand it. Throws for an SVG that would keep the page busy for seconds. */
export function read_svg(text: string, budget = image_budget()) {
  if ((text.match(/</g)?.length ?? 0) > MOST_TAGS) throw new Error('The SVG takes too long to read.');
  let source = text;
  let root = parse_svg(source);
  if (!root.namespaceURI) {
    // Old programs leave it out.
    source = text.replace(/<svg\b/, `<svg xmlns="${SVG_NAMESPACE}"`);
    root = parse_svg(source);
  }
  budget.add_shapes(count_drawn(root, source).cost, source.length);
  return { root, source };
}

/** Only these, or what may stand for them, are reasons to read an SVG before it is drawn, and most have none. */
const MAY_TAKE_LONG =
  /<(\w+:)?(use|textPath)\b|url\(|data:|~|:has\(|blur\(|shadow\(|[&\\]|(dasharray|(?<!-)opacity)\s*[=:]["'\s]*[0.\d]|blend-mode\s*[=:]["'\s]*[^"'\sn]/i;
/** Nor is a text so short that nothing in it can take long by itself. */
const MANY_LETTERS = 50_000;
const HAS_NAMESPACE = /\sxmlns\s*=\s*["']http:\/\/www\.w3\.org\/2000\/svg["']/;

/** The text with which every browser draws the SVG. Throws like `read_svg`. */
export const drawable_svg = (text: string, budget?: ImageBudget) =>
  text.length > MANY_LETTERS || MAY_TAKE_LONG.test(text) || !HAS_NAMESPACE.test(text)
    ? read_svg(text, budget).source
    : text;
