// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { StageCore } from '../core/stage_core.ts';

test('an actor follows its animation as soon as the library is there', async () => {
  const core = new StageCore();
  core.scenes.load_scene('scene');
  core.actors.load_actor({ actor_id: 'cat', parent_scene_id: 'scene', position: { x: 0, y: 20 } });
  const cat = core.data.get_internal_actor('cat');
  const settings = { duration: 100, ease: 'linear' };
  const ended = vi.fn();
  const compose = () =>
    core.stage_animation.compose_timeline(
      'cat',
      [
        { tween: { ...settings, to: { position_x: 100 } } },
        { tween: { ...settings, to: { position_x: 0 }, from: { position_y: 40 } } },
      ],
      { on_complete: ended },
    );
  expect(compose()).toBeUndefined();
  await core.stage_animation.init();
  const timeline = compose()?.pause();
  const places = [50, 100, 150, 200].map((time) => {
    timeline?.seek(time);
    return cat?.get_position();
  });
  expect(places.map((place) => place?.x)).toEqual([50, 100, 50, 0]);
  expect(places.map((place) => place?.y).slice(2)).toEqual([30, 20]);
  expect(ended).toHaveBeenCalledOnce();
});
