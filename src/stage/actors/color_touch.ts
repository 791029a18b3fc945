import { Matrix, Rectangle, RenderTexture, Texture } from 'pixi.js';
import type { StageApp } from '../core/stage_app.ts';
import { to_stage } from './placement.ts';
import type { StageActor } from './stage_actor.ts';

const MARGIN = 5;
// Near colours count as the same: the last bits of each channel are left out.
const MASKS = [0b11111000, 0b11111000, 0b11110000] as const;

/** One for all actors: it grows to the largest part of the stage that was looked at. */
let sheet: RenderTexture | undefined;

/** Whether the actor stands on a colour (six hexadecimal digits). Where the stage is empty it is black. */
export function touches_color(app: StageApp, actor: StageActor, color: string): boolean {
  const shape = actor.get_shape();
  if (!shape || actor.has_left_stage()) return false;
  const bounds = actor.get_bounds();
  const left = Math.round(Math.max(bounds.min_x - MARGIN, -app.width / 2));
  const top = Math.round(Math.max(bounds.min_y - MARGIN, -app.height / 2));
  const width = Math.floor(Math.min(bounds.max_x + MARGIN, app.width / 2) - left);
  const height = Math.floor(Math.min(bounds.max_y + MARGIN, app.height / 2) - top);
  if (width <= 0 || height <= 0) return false;

  const pixels = stage_without(app, actor, new Rectangle(left, top, width, height));
  const wanted = [0, 2, 4].map((i) => Number.parseInt(color.slice(i, i + 2), 16));
  const { width: image_width, height: image_height } = shape.pixels;
  const place = to_stage(actor.placement);
  for (const points of [shape.internal_points, shape.bounds_points]) {
    for (const { x, y } of points) {
      const point = place({ x: x - image_width / 2, y: y - image_height / 2 });
      const column = Math.round(point.x - left);
      const row = Math.round(point.y - top);
      if (column < 0 || row < 0 || column >= width || row >= height) continue;
      const start = 4 * (row * width + column);
      if (MASKS.every((mask, i) => ((pixels[start + i] as number) & mask) === ((wanted[i] as number) & mask))) {
        return true;
      }
    }
  }
  return false;
}

/** What a part of the stage would show if the actor were not there: red, green, blue and alpha of each pixel. */
function stage_without(app: StageApp, actor: StageActor, part: Rectangle): Uint8ClampedArray {
  const renderer = app.get_renderer();
  if (!sheet || sheet.width < part.width || sheet.height < part.height) {
    const width = Math.max(part.width, sheet?.width ?? 0);
    const height = Math.max(part.height, sheet?.height ?? 0);
    sheet?.destroy(true);
    sheet = RenderTexture.create({ width, height });
  }
  const { alpha } = actor.sprite;
  actor.sprite.alpha = 0; // hiding it would have the renderer sort the whole stage again
  renderer.render({
    container: app.root,
    target: sheet,
    clearColor: [0, 0, 0, 0],
    transform: new Matrix(1, 0, 0, 1, -part.x, -part.y),
  });
  actor.sprite.alpha = alpha;
  const view = new Texture({ source: sheet.source, frame: new Rectangle(0, 0, part.width, part.height) });
  const { pixels } = renderer.extract.pixels(view);
  view.destroy();
  return pixels;
}
