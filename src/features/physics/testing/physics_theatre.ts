import { Texture, TextureSource } from 'pixi.js';
import { afterEach, vi } from 'vitest';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { open_theatre, start } from '#runtime/testing/theatre.ts';
import { shape_of } from '#stage/textures/texture_shape.ts';
import { entity, type TestBlock } from '#vorn/testing';
import { physics_domain_functions } from '../functions/physics_functions.ts';
import { physics2_domain_functions } from '../functions/physics2_functions.ts';
import { load_physics_model } from '../load_physics_model.ts';
import { PhysicsManager } from '../physics_manager.ts';

/** Its pixels count from the top left. */
export type Costume = { width: number; height: number; has_pixel(x: number, y: number): boolean };

export const box = (width: number, height = width): Costume => ({ width, height, has_pixel: () => true });

export const ball = (radius: number): Costume => ({
  ...box(2 * radius),
  has_pixel: (x, y) => Math.hypot(x + 0.5 - radius, y + 0.5 - radius) < radius,
});

/** A stage of 620 by 900 without a page, with the physics blocks. It is emptied after each test. */
export async function open_physics_theatre() {
  const theatre = open_theatre();
  const { stage, vorn, manager, mouse } = theatre;
  const physics = new PhysicsManager(stage, () => mouse);
  await physics.init();
  function_groups.add({
    physics: (parts) => physics_domain_functions(parts, physics),
    physics2: (parts) => physics2_domain_functions(parts, physics),
  });
  const is_webgl = vi.spyOn(stage.app, 'is_webgl').mockReturnValue(true);
  afterEach(() => {
    manager.stop();
    stage.actors.destroy_all_actors();
  });

  function add_actor(id: string, costume: Costume, x = 0, y = 0) {
    const actor = theatre.add_actor(id, x, y);
    stage.data.textures.set(id, draw(costume));
    actor.update_texture_of_style('square', id);
    return actor;
  }

  function draw({ width, height, has_pixel }: Costume) {
    const resource = document.createElement('canvas');
    const texture = new Texture({ source: new TextureSource({ resource, width, height }) });
    const data = Uint8ClampedArray.from({ length: 4 * width * height }, (_, i) =>
      has_pixel((i >> 2) % width, Math.floor((i >> 2) / width)) ? 255 : 0,
    );
    const context = { drawImage() {}, getImageData: () => ({ data }) };
    const canvas = vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never);
    shape_of(texture);
    canvas.mockRestore();
    return texture;
  }

  /** Starts one script of each actor, and any further ones that bring their own hat. */
  function begin(scripts: Record<string, TestBlock[]>, ...more: TestBlock[][]) {
    const input = Object.entries(scripts).map(([id, script]) => entity(id, [start, ...script], ...more));
    const compiler = vorn.get_compiler();
    const compiled = 'compile' in compiler ? compiler.compile(input) : compiler;
    if (!('result' in compiled)) throw new Error(compiled.message);
    theatre.begin(input);
    load_physics_model(physics, compiled.result);
  }

  function pass_frames(count: number, frames_per_second = 60) {
    const { ticker } = stage.app;
    for (let i = 0; i < count; i++) {
      theatre.pass_frames(1);
      ticker.update(ticker.lastTime + 1000 / frames_per_second);
    }
  }

  return { ...theatre, physics, is_webgl, add_actor, begin, pass_frames };
}
