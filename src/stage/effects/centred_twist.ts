import { type FilterSystem, Matrix, type RenderSurface, Sprite, type Texture } from 'pixi.js';
import { TwistFilter } from 'pixi-filters/twist';
import type { Point } from '#document/project_document.ts';

/** In pixels of the view, from its top left. What is outside the image shows up to the margin. */
type Whirl = Point & { radius: number; margin: number };

/** Stands at the view's top left and is one pixel large: what a filter measures against it, it measures in the view. */
const origin = new Sprite();
const frame = new Matrix();

/** A whirl that keeps its place in the view, whatever part of the view the renderer hands over. */
export class CentredTwist extends TwistFilter {
  private readonly get_whirl: () => Whirl;

  constructor(get_whirl: () => Whirl) {
    super({ angle: 0, radius: 0, padding: get_whirl().margin, offset: { x: 0, y: 0 } });
    this.get_whirl = get_whirl;
  }

  override apply(system: FilterSystem, input: Texture, output: RenderSurface, clear: boolean) {
    const { x, y, radius, margin } = this.get_whirl();
    const { tx, ty } = system.calculateSpriteMatrix(frame, origin);
    this.offset = { x: x - tx, y: y - ty };
    this.radius = radius;
    this.padding = margin; // for the next frame
    super.apply(system, input, output, clear);
  }
}
