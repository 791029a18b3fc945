import { type Container, RenderTexture, Sprite } from 'pixi.js';
import { to_radians } from '#app/utils/numbers.ts';
import type { StageApp } from '../core/stage_app.ts';
import { CentredTwist } from '../effects/centred_twist.ts';
import type { Passage } from './transitions.ts';

const MARGIN = 10;

/** The old scene whirls away, and the new one comes out of a whirl. Only images of the stage turn. */
export function whirl({ app, timeline, outgoing, incoming, at_end }: Passage) {
  const [old_sprite, new_sprite] = [take_image(app, outgoing, incoming), take_image(app, incoming, outgoing)];
  const [old_twist, new_twist] = [turn(app, old_sprite), turn(app, new_sprite)];
  app.root.addChild(old_sprite, new_sprite);
  timeline
    .to(old_sprite, 0.5, { alpha: 0 })
    .to(old_twist, 0.5, { angle: to_radians(-227.8) })
    .from(new_sprite, 0.5, { alpha: 0 }, { delay: 0.1 })
    .from(new_twist, 0.5, { angle: to_radians(189) }, { delay: 0.1 });
  at_end(() => {
    for (const sprite of [old_sprite, new_sprite]) sprite.destroy({ texture: true, textureSource: true });
    for (const twist of [old_twist, new_twist]) twist.destroy();
  });
}

/** The whole stage, with one scene shown and the other hidden. */
function take_image(app: StageApp, shown: Container, hidden: Container): Sprite {
  const { width, height } = app;
  shown.visible = true;
  hidden.visible = false;
  const texture = RenderTexture.create({ width, height, resolution: app.image_density });
  app.draw_into(texture, { x: -width / 2, y: -height / 2 });
  return new Sprite({ texture, anchor: 0.5, eventMode: 'none' });
}

function turn({ width, height }: StageApp, sprite: Sprite): CentredTwist {
  const [x, y] = [width / 2, height / 2];
  const twist = new CentredTwist(() => ({ x, y, radius: Math.min(width, height), margin: MARGIN }));
  sprite.filters = [twist];
  return twist;
}
