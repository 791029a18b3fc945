import { Rectangle, RenderTexture, Texture } from 'pixi.js';
import type { StageApp } from '../core/stage_app.ts';
import { to_stage } from './placement.ts';
import type { StageActor } from './stage_actor.ts';

const MARGIN = 5;
/** Programs feel their way: they ask, move the actor a little, and ask again. */
const REACH = 40;
// Near colours count as the same: the last bits of each channel are left out.
const MASK = 0xf0f8f8;

/** One for all actors: it grows to the largest part of the stage that was looked at. */
let sheet: RenderTexture | undefined;

/** What a part of the stage would show without the actor and what is unfelt: red in the lowest byte of each pixel. */
type Picture = { actor: StageActor; part: Rectangle; pixels: Uint32Array; repaints: number };
let last: Picture | undefined;

/** Whether the actor stands on a colour (six hexadecimal digits). Where the stage is empty it is black. */
export function touches_color(app: StageApp, actor: StageActor, color: string): boolean {
  const shape = actor.get_shape();
  if (!shape || actor.has_left_stage()) return false;
  const needed = part_around(app, actor, MARGIN);
  if (needed.width <= 0 || needed.height <= 0) return false;
  const { part, pixels } = picture_behind(app, actor, needed);
  const channel = (start: number) => Number.parseInt(color.slice(start, start + 2), 16);
  const wanted = (channel(0) | (channel(2) << 8) | (channel(4) << 16)) & MASK;

  const { width: image_width, height: image_height } = shape.pixels;
  const place = to_stage(actor.placement);
  for (const points of [shape.internal_points, shape.bounds_points]) {
    for (const { x, y } of points) {
      const point = place({ x: x - image_width / 2, y: y - image_height / 2 });
      const column = Math.round(point.x - part.x);
      const row = Math.round(point.y - part.y);
      if (column < 0 || row < 0 || column >= part.width || row >= part.height) continue;
      if (((pixels[row * part.width + column] ?? 0) & MASK) === wanted) return true;
    }
  }

  // Dots and thin lines lie between those points.
  const covers = actor.point_test();
  for (let y = needed.top; y < needed.bottom; y++) {
    const row = (y - part.y) * part.width - part.x;
    for (let x = needed.left; x < needed.right; x++) {
      if (((pixels[row + x] ?? 0) & MASK) !== wanted || !covers({ x: x + 0.5, y: y + 0.5 })) continue;
      if (!is_blend(pixels, row + x, 1) && !is_blend(pixels, row + x, part.width)) return true;
    }
  }
  return false;
}

/** Where two colours meet, a smooth edge has others between them, which nobody takes for colours of their own. */
function is_blend(pixels: Uint32Array, index: number, step: number): boolean {
  const own = pixels[index] ?? 0;
  const [before, after] = [pixels[index - step] ?? own, pixels[index + step] ?? own];
  if (((own ^ before) & MASK) === 0 || ((own ^ after) & MASK) === 0) return false;
  const channel = (pixel: number, bits: number) => (pixel >> bits) & 0xff;
  return [0, 8, 16].every(
    (bits) => (channel(own, bits) - channel(before, bits)) * (channel(after, bits) - channel(own, bits)) >= 0,
  );
}

/** In whole stage units. */
function part_around(app: StageApp, actor: StageActor, margin: number) {
  const { min_x, min_y, max_x, max_y } = actor.get_bounds();
  const left = Math.round(Math.max(min_x - margin, -app.width / 2));
  const top = Math.round(Math.max(min_y - margin, -app.height / 2));
  const width = Math.floor(Math.min(max_x + margin, app.width / 2) - left);
  return new Rectangle(left, top, width, Math.floor(Math.min(max_y + margin, app.height / 2) - top));
}

/** Reading pixels waits for all that is being drawn, so one picture serves as long as only the actor changes. */
function picture_behind(app: StageApp, actor: StageActor, needed: Rectangle): Picture {
  const is_known = last?.actor === actor && last.repaints === app.repaints && last.part.containsRect(needed);
  if (!last || !is_known || !has_changed_alone(app, actor)) {
    const part = part_around(app, actor, REACH);
    const pixels = stage_without(app, actor, part);
    last = { actor, part, pixels, repaints: app.repaints };
  }
  return last;
}

/** Whether the renderer has heard of no other change since the last picture. */
function has_changed_alone({ root, unfelt }: StageApp, { sprite }: StageActor) {
  const { structureDidChange, childrenToUpdate, childrenRenderablesToUpdate, renderGroupChildren } = root.renderGroup;
  if (structureDidChange || renderGroupChildren.length > 0) return false;
  return [childrenRenderablesToUpdate, ...Object.values(childrenToUpdate)].every(({ list, index }) =>
    list.every((changed, at) => at >= index || changed === sprite || unfelt.has(changed)),
  );
}

function stage_without(app: StageApp, actor: StageActor, part: Rectangle): Uint32Array {
  const renderer = app.get_renderer();
  if (!sheet || sheet.width < part.width || sheet.height < part.height) {
    const width = Math.max(part.width, sheet?.width ?? 0);
    const height = Math.max(part.height, sheet?.height ?? 0);
    sheet?.destroy(true);
    sheet = RenderTexture.create({ width, height });
  }
  const left_out = [actor.sprite, ...app.unfelt].map((one) => ({ one, alpha: one.alpha }));
  // Hiding them would have the renderer sort the whole stage again.
  for (const { one } of left_out) one.alpha = 0;
  app.draw_into(sheet, part);
  for (const { one, alpha } of left_out) one.alpha = alpha;
  const view = new Texture({ source: sheet.source, frame: new Rectangle(0, 0, part.width, part.height) });
  const { pixels } = renderer.extract.pixels(view);
  view.destroy();
  return new Uint32Array(pixels.buffer);
}
