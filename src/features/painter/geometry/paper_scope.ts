import core from 'paper/dist/paper-core';
import { measureLetters, type TextLine } from './letter_bounds.ts';

/** The painter's own scope of the drawing library. New items belong to no layer until they are added to one. */
export const paper = new core.PaperScope();
paper.settings.insertItems = false;

/** What the library does not tell in its types. */
type Internals = { _getBounds(matrix: Transform | null, options: { stroke?: boolean }): paper.Rectangle };
type TextInternals = Internals & { _getLayout(): TextLine[] };
type Transform = { _transformBounds(bounds: paper.Rectangle): paper.Rectangle };

const textInternals = paper.PointText.prototype as unknown as TextInternals;
const lineBounds = textInternals._getBounds;

/**
 * The library takes a text to end with its lines, and cuts off the tails, accents and swashes beyond them wherever it
 * draws no more than an item's stroke bounds. These include the letters; the plain bounds are still those of the lines.
 */
textInternals._getBounds = function (this: TextInternals & paper.PointText, matrix, options) {
  if (!options.stroke) return lineBounds.call(this, matrix, options);
  const { left, top, right, bottom } = measureLetters(this._getLayout());
  // The sharp corners of an outline reach further than half its width.
  const margin = 1 + (this.strokeColor ? 2 * this.strokeWidth : 0);
  const letters = new paper.Rectangle(left, top, right - left, bottom - top).expand(2 * margin);
  const bounds = lineBounds.call(this, null, options).unite(letters);
  return matrix ? matrix._transformBounds(bounds) : bounds;
};

const shapeInternals = paper.Shape.prototype as unknown as Internals;
const sideBounds = shapeInternals._getBounds;

/** It also cuts off the corners of an outlined rectangle that is turned, but not those of a path. */
shapeInternals._getBounds = function (this: Internals & paper.Shape, matrix, options) {
  if (!options.stroke || !this.strokeColor) return sideBounds.call(this, matrix, options);
  const { size, radius, style } = this;
  const path: unknown = new paper.Path.Rectangle({ center: [0, 0], size, radius, style });
  return (path as Internals)._getBounds(matrix, options);
};

/**
 * The library takes the point where a line runs on into a curve for a corner, and may count the stroke on its inner side
 * only: a figure with round corners that is flipped would lose half its outline.
 */
paper.Segment.prototype.isSmooth = function (this: paper.Segment) {
  const { curve } = this;
  return this.hasHandles() && curve.previous.getTangentAtTime(1).isCollinear(curve.getTangentAtTime(0));
};
