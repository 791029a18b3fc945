import paper from 'paper/dist/paper-core';
import { shade } from './colours.ts';
import { type Drawing, type Shape, shape } from './shapes.ts';

// Shapes are cut here and not clipped in the SVG, so that every part stays a plain path in the paint editor.
paper.setup(new paper.Size(1, 1));
paper.settings.insertItems = false;

const outline = ({ d }: Shape) => paper.PathItem.create(d);

/** What of `part` lies within `whole`. */
export const within = (whole: Shape, part: Shape) => shape(outline(whole).intersect(outline(part)).pathData, part.fill);

export const without = (whole: Shape, hole: Shape) =>
  shape(outline(whole).subtract(outline(hole)).pathData, whole.fill);

/** One shape of several, in the colour of the first; the others need none. */
export const joined = (first: Shape, ...others: Shape[]) =>
  shape(others.reduce<paper.PathItem>((all, other) => all.unite(outline(other)), outline(first)).pathData, first.fill);

function lifted(body: Shape, depth: number) {
  const path = outline(body);
  path.translate(new paper.Point(0, -depth));
  return shape(path.pathData, body.fill);
}

/** What the shade below leaves of the shape. */
export const lit_part = (body: Shape, depth: number) => within(lifted(body, depth), body);

/** The shape with its one shade below, and with markings that end at its edge. */
export const solid = (body: Shape, depth = 6, markings: Shape[] = []): Drawing =>
  [body, ...markings.map((marking) => within(body, marking))].map((part) =>
    depth ? [shape(part.d, shade(part.fill)), within(lifted(body, depth), part)] : part,
  );
