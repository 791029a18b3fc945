/** What it takes to draw an SVG of which nobody knows who wrote it. */
import { embedded_pixels, embedded_svg } from './embedded_images.ts';
import { bitmap_cost } from './image_budget.ts';
import { clamp } from './numbers.ts';
import { href_of, parse_svg } from './svg.ts';
import { extent_reader } from './svg_extent.ts';
import { line_reader } from './svg_lines.ts';

/** One step of a filter takes about as long as so many shapes: it changes every pixel of a drawing of a million. */
const FILTER_STEP = 1200;
/** These look at many pixels for each, and at more with a large radius. */
const WIDE_STEP = 3000;
const USUAL_RADIUS = 5;
/** A blur looks at no more for a larger radius, but at what lies around the drawing. */
const USUAL_BLUR = 50;
const IS_WIDE = /^fe(GaussianBlur|DropShadow|Morphology|Turbulence|ConvolveMatrix|DiffuseLighting|SpecularLighting)$/;
const MASK = 3000;
/** A layer that is drawn apart, and then put over the rest. */
const LAYER = 800;
/** The stage enlarges small drawings, and draws none with more pixels. */
const [LEAST_MEGAPIXELS, MOST_MEGAPIXELS] = [0.25, 9];
/** Each letter of a text is placed by itself. */
const LETTERS_PER_SHAPE = 2;
/** In a longer text each letter takes longer. */
const LONG_TEXT = 20_000;
/** One that has its own place in a list takes much longer. */
const PLACED_LETTER = 10;
const PLACES = ['x', 'y', 'dx', 'dy', 'rotate'];
/** A text on a line measures the line, which has more numbers than this for each shape that could be drawn meanwhile. */
const NUMBERS_PER_SHAPE = 25;
/** To follow a reference from one gradient or pattern to the next. */
const LINK = 5;
/** How often the rules of style sheets are held against elements. Drawings by people stay far below. */
const MOST_MATCHES = 20_000_000;
/** To hold these against an element takes a look at those around it. */
const LOOKS_AROUND = /~|:(has|is|where|not|nth)/;
const AROUND = 200;

/** What is drawn again for each element that names it, and a variable, which may stand for any of these. */
const DRAWING_PROPERTY = /^(fill|stroke|marker|mask|clip-path|filter|mix-blend-mode|opacity|--)/;
/** These hold for one element; the others also for what is inside it. */
const OWN_PROPERTY = /^(mask|clip-path|filter)/;

/** An element that is drawn with another one, or with everything inside it. */
type Use = { id: string; is_inherited: boolean };
/** What declarations ask for: elements, steps of filters that need none, and layers as large as the drawing. */
type Drawn = { uses: Use[]; filter_steps: number; is_blended: boolean; is_faded: boolean };

const is_asking = ({ uses, filter_steps, is_blended, is_faded }: Drawn) =>
  uses.length > 0 || filter_steps > 0 || is_blended || is_faded;

const REFERENCE = /url\(\s*(["']?)#((?:\\.|[^\\])*?)\1\s*\)/gi;

/** The id that a reference names. URLs may write any letter as "%61", and line breaks in them do not count. */
function id_in(fragment: string) {
  const text = fragment.replace(/[\t\n\r]/g, '');
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

const blur_reach = (radius: number) => Math.max(1, radius / USUAL_BLUR);

/** The blurs and shadows of a filter property. */
function blurs_in(value: string) {
  const steps = value.split(/(?:blur|shadow)\(/i).slice(1);
  return steps.reduce((sum, step) => sum + blur_reach(Math.max(0, ...(step.match(/\d+/g) ?? []).map(Number))), 0);
}

/** Declarations come as the browser has understood them, however they were written. */
function drawn_by_style(style: CSSStyleDeclaration): Drawn {
  const drawn: Drawn = { uses: [], filter_steps: 0, is_blended: false, is_faded: false };
  for (const name of Array.from(style)) {
    if (!DRAWING_PROPERTY.test(name)) continue;
    const value = style.getPropertyValue(name);
    if (name === 'opacity') drawn.is_faded = value !== '1';
    if (name === 'mix-blend-mode') drawn.is_blended = value !== 'normal';
    const is_inherited = !OWN_PROPERTY.test(name);
    for (const [, , fragment = ''] of value.matchAll(REFERENCE))
      drawn.uses.push({ id: id_in(fragment.replace(/\\(.)/g, '$1').trim()), is_inherited });
    if (/^(filter|--)/.test(name)) drawn.filter_steps += blurs_in(value);
  }
  return drawn;
}

/** What these stand for depends on the rules around, or on the sheet's names for namespaces. */
const DEPENDS_ON_SHEET = /[&|]|:scope/;

/** For each element, what the style sheets have drawn with it. */
function drawn_by_sheets(root: Element, element_count: number) {
  const drawn = new Map<Element, Drawn[]>();
  let matches = 0;
  const read = (rules: Iterable<CSSRule>) => {
    for (const rule of rules as Iterable<Partial<CSSStyleRule>>) {
      const asked = rule.style && drawn_by_style(rule.style);
      const { selectorText: selector = '&' } = rule;
      if (LOOKS_AROUND.test(selector)) matches += AROUND * element_count;
      if (matches > MOST_MATCHES) throw new Error('The SVG has too many rules.');
      if (asked && is_asking(asked)) {
        // To take all elements is on the safe side.
        const chosen = root.ownerDocument.querySelectorAll(DEPENDS_ON_SHEET.test(selector) ? '*' : selector);
        // To note a match takes longer than a comparison.
        matches += element_count + 100 * chosen.length;
        if (matches > MOST_MATCHES) throw new Error('The SVG has too many rules.');
        for (const element of chosen) {
          const others = drawn.get(element);
          if (others) others.push(asked);
          else drawn.set(element, [asked]);
        }
      }
      if (rule.cssRules) read(rule.cssRules);
    }
  };
  for (const { textContent } of root.querySelectorAll('style')) {
    const sheet = new CSSStyleSheet();
    sheet.replaceSync(textContent ?? '');
    read(sheet.cssRules);
  }
  return drawn;
}

/** Of rules that ask for the same, one counts. */
const without_repeats = (rules: Drawn[]): Drawn => ({
  uses: [...new Map(rules.flatMap(({ uses }) => uses.map((use) => [use.id, use]))).values()],
  filter_steps: Math.max(...rules.map(({ filter_steps }) => filter_steps)),
  is_blended: rules.some(({ is_blended }) => is_blended),
  is_faded: rules.some(({ is_faded }) => is_faded),
});

/** Only these, or what may stand for them, make an attribute ask for anything. */
const ASKS = /url|\\|blur|shadow|blend-mode|(?<![\w-])opacity\s*:\s*[0.]/i;

/** Gives what the attributes of elements have drawn. Many elements have the same ones. */
function attribute_reader() {
  const known = new Map<string, Drawn>();
  return ({ name, value }: Attr): Drawn | undefined => {
    if (name !== 'opacity' && !ASKS.test(value)) return undefined;
    if (name !== 'style' && !DRAWING_PROPERTY.test(name)) return undefined;
    const text = name === 'style' ? value : `${name}:${value}`;
    let drawn = known.get(text);
    if (!drawn) {
      const { style } = document.createElement('i');
      style.cssText = text;
      drawn = drawn_by_style(style);
      known.set(text, drawn);
    }
    return drawn;
  };
}

const numbers = new WeakMap<Element, number>();

/** How many numbers describe a line. It has no more corners, at each of which a marker is drawn. */
function numbers_of(element: Element) {
  const known = numbers.get(element);
  if (known) return known;
  const text = `${element.getAttribute('d') ?? ''} ${element.getAttribute('points') ?? ''}`;
  const count = text.match(/\d+/g)?.length || 1;
  numbers.set(element, count);
  return count;
}

const GRADIENT = /^(linear|radial)Gradient$/;
/** A gradient with fewer stops takes no longer than a plain colour. */
const MANY_STOPS = 50;

/** How many letters of a text stand where a list says. */
const placed_letters = (text: Element) =>
  Math.max(
    ...PLACES.map(
      (name) =>
        (text
          .getAttribute(name)
          ?.trim()
          .split(/[\s,]+/).length ?? 1) - 1,
    ),
  );

/** How many times the usual number of pixels a step looks at. */
function reach_of(step: Element) {
  const number = (name: string) => Number.parseFloat(step.getAttribute(name) ?? '') || 0;
  return Math.max(blur_reach(number('stdDeviation')), number('radius') / USUAL_RADIUS, number('order') / USUAL_RADIUS);
}

/** Filters, masks and layers change every pixel of a drawing. */
function megapixels(root: Element) {
  const { width, height } = root as SVGSVGElement;
  const pixels = width?.baseVal.value * height?.baseVal.value || 0;
  return clamp(pixels / 1_000_000, LEAST_MEGAPIXELS, MOST_MEGAPIXELS);
}

/**
 * What the steps of a filter take. A step that others name again and again is drawn once, but each way to it is followed,
 * and the ways can double with every step.
 */
function filter_cost({ children }: Element, extent: number) {
  const ways_to = new Map<string, number>();
  let [last, all] = [0, 0];
  for (const step of children) {
    const inputs = [step, ...step.children].flatMap((part) => [part.getAttribute('in'), part.getAttribute('in2')]);
    const named = inputs.flatMap((name) => (name ? (ways_to.get(name) ?? 0) : []));
    last = 1 + (named.length > 0 ? named : [last]).reduce((sum, ways) => sum + ways, 0);
    all += extent * (IS_WIDE.test(step.localName) ? WIDE_STEP * reach_of(step) : FILTER_STEP) + last;
    ways_to.set(step.getAttribute('result') ?? '', last);
  }
  return all;
}

/** `shapes`: how many elements without others inside are drawn; `cost`: the same with all that each of them needs to be drawn. */
type Size = { shapes: number; cost: number };
const NOTHING: Size = { shapes: 0, cost: 0 };

/**
 * What drawing takes, in simple shapes. References to elements that hold references multiply: a small file can ask for
 * millions of copies.
 */
export function count_drawn(root: Element, text: string): Size {
  const elements = [root, ...root.querySelectorAll('*')];
  const by_sheets = drawn_by_sheets(root, elements.length);
  const drawn_by_attribute = attribute_reader();
  const by_id = new Map(elements.toReversed().map((element) => [element.id, element]));
  const sizes = new Map<Element, Size>();
  const linked = (element: Element) => by_id.get(id_in(href_of(element).trim().slice(1)));
  const extent_of = extent_reader(root);
  const lines_of = line_reader(root, text);
  const area = megapixels(root);

  function cost_of({ uses, filter_steps, is_blended, is_faded }: Drawn, element: Element, shapes: number) {
    let cost = area * filter_steps * WIDE_STEP;
    // A single shape is faded by its colour.
    if (is_blended || (is_faded && element.firstElementChild)) cost += area * LAYER;
    for (const { id, is_inherited } of uses) {
      const target = by_id.get(id);
      if (!target) continue;
      const times = (is_inherited ? shapes : 1) * (target.localName === 'marker' ? numbers_of(element) : 1);
      const { localName: kind } = target;
      if (GRADIENT.test(kind)) cost += times * Math.floor(size_of(target).cost / MANY_STOPS);
      else cost += times * size_of(target).cost;
      if (kind === 'filter') cost += times * filter_cost(target, area * extent_of(element, target));
      if (kind === 'mask') cost += times * MASK * area * extent_of(element, target);
    }
    return cost;
  }

  function size_of(element: Element): Size {
    const known = sizes.get(element);
    if (known) return known;
    // What refers to itself is not drawn.
    sizes.set(element, NOTHING);
    const size = {
      shapes: element.firstElementChild ? 0 : 1,
      cost: 1 + lines_of(element) + bitmap_cost(embedded_pixels(element)),
    };
    const add = ({ shapes, cost }: Size) => {
      size.shapes += shapes;
      size.cost += cost;
    };
    const embedded = embedded_svg(element);
    if (embedded) add(count_drawn(parse_svg(embedded), embedded));
    for (const child of element.children) add(size_of(child));
    const { localName: kind } = element;
    const used = linked(element);
    if (used && kind === 'use') add(size_of(used));
    if (used && (kind === 'pattern' || GRADIENT.test(kind))) size.cost += LINK + size_of(used).cost;
    if (used && kind === 'textPath') size.cost += Math.floor(numbers_of(used) / NUMBERS_PER_SHAPE);
    if (kind === 'text') {
      const letters = element.textContent?.length ?? 0;
      size.cost += Math.floor((letters / LETTERS_PER_SHAPE) * Math.max(1, letters / LONG_TEXT));
    }
    if (kind === 'text' || kind === 'tspan') size.cost += PLACED_LETTER * placed_letters(element);
    const { shapes } = size;
    for (const attribute of element.attributes) {
      const drawn = drawn_by_attribute(attribute);
      if (drawn) size.cost += cost_of(drawn, element, shapes);
    }
    const sheets = by_sheets.get(element);
    if (sheets) size.cost += cost_of(without_repeats(sheets), element, shapes);
    sizes.set(element, size);
    return size;
  }
  return size_of(root);
}
