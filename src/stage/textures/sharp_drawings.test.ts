// @vitest-environment page
import type { Renderer } from 'pixi.js';
import { expect, test, vi } from 'vitest';
import { StageCore } from '../core/stage_core.ts';
import { VectorSource } from './vector_source.ts';

vi.useFakeTimers();

test.each([
  [{ width: 2, height: 2 }, 1.3],
  [{ width: 60, height: 60 }, 1.3],
])('a drawing of $width × $height is drawn once in each size', ({ width, height }, scale) => {
  const core = new StageCore();
  core.scenes.load_scene('scene');
  const drawing = new VectorSource(Object.assign(document.createElement('img'), { width, height }));
  core.data.textures.set('drawing', drawing.texture());
  core.actors.load_actor({ actor_id: 'actor', parent_scene_id: 'scene' });
  const actor = core.data.get_internal_actor('actor');
  actor?.add_style({ style_id: 'drawing', texture_id: 'drawing', pivot: { x: 0, y: 0 } });
  actor?.set_scale(scale);
  const draw_frame = () => core.app.scene_container.onRender?.({} as Renderer);
  // A drawn frame only calls the hook that asks for the next check. Since drawing renders a frame
  // as well, a check that did not recognise its own result would draw again and again.
  vi.spyOn(core.app, 'render').mockImplementation(draw_frame);
  const draw = vi.spyOn(drawing, 'draw_at');
  core.app.render();
  // The first check only notes the density, and one 250 ms later draws if it is unchanged. The
  // rest of the time would reveal repeats.
  vi.advanceTimersByTime(10_000);
  expect(draw).toHaveBeenCalledOnce();
});
