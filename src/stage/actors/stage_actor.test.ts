// @vitest-environment page
import { Texture, TextureSource } from 'pixi.js';
import { beforeEach, expect, test } from 'vitest';
import { StageCore } from '../core/stage_core.ts';
import { RotationType } from '../objects/pose.ts';
import { ActorEditor } from '../widgets/actor_editor.ts';
import type { StageActor } from './stage_actor.ts';

const QUARTER = Math.PI / 2;
let core: StageCore;

function add_actor(id: string, x = 0, y = 0): StageActor {
  core.actors.load_actor({ actor_id: id, parent_scene_id: 'scene', position: { x, y } });
  const actor = core.data.get_internal_actor(id);
  if (!actor) throw new Error(`${id} is not on the stage.`);
  actor.add_style({ style_id: 'wide', texture_id: 'wide', pivot: { x: 10, y: 0 } });
  actor.add_style({ style_id: 'tall', texture_id: 'tall', pivot: { x: 0, y: 0 } });
  actor.set_current_style('wide');
  return actor;
}

beforeEach(() => {
  core = new StageCore();
  core.scenes.load_scene('scene');
  for (const [id, width, height] of [
    ['wide', 40, 20],
    ['tall', 20, 40],
  ] as const) {
    core.data.textures.set(id, new Texture({ source: new TextureSource({ width, height }) }));
  }
});

/** Where the image's own x and y lead on the stage, whose y grows downwards. */
function axes_of({ sprite }: StageActor) {
  sprite.updateLocalTransform();
  const { a, b, c, d } = sprite.localTransform;
  return [a, b, c, d].map((part) => Math.round(part) + 0);
}

test.each([
  ['turns freely', RotationType.ALL, QUARTER, [0, -2, 2, 0]],
  ['looks left without turning', RotationType.LEFT_RIGHT, 2 * QUARTER, [-2, 0, 0, 2]],
  ['looks right without turning', RotationType.LEFT_RIGHT, 0.5, [2, 0, 0, 2]],
  ['stays as it is', RotationType.NONE, 2 * QUARTER, [2, 0, 0, 2]],
])('an actor that %s', (_, type, direction, shown) => {
  const actor = add_actor('actor');
  actor.set_rotation_type(type);
  actor.set_rotation(direction);
  actor.set_scale(2);
  expect(axes_of(actor)).toEqual(shown);
  expect(actor.get_rotation()).toBe(direction);
  expect(axes_of(actor.clone())).toEqual(shown);

  actor.set_flipped('vertical');
  const [a = 0, b = 0, ...y_axis] = shown;
  expect(axes_of(actor)).toEqual([0 - a, 0 - b, ...y_axis]);
});

test('moving the point that an actor turns around moves no image', () => {
  const actor = add_actor('actor', 30, 50);
  actor.set_rotation(1);
  actor.set_scale(2, 3);
  const images = () =>
    ['wide', 'tall'].map((style) => {
      actor.set_current_style(style);
      const { x, y } = actor.get_center_position();
      return `${x.toFixed(6)} ${y.toFixed(6)}`;
    });
  const before = images();
  actor.set_pivot_by_stage_point(-17, 80);
  expect(actor.get_position()).toEqual({ x: -17, y: 80 });
  expect(images()).toEqual(before);
  const [, tall] = before;
  actor.reset_pivot();
  expect(images()[1]).toBe(tall);
  expect(actor.get_pivot()).toEqual({ x: 0, y: 0 });
});

test('an actor circles around another at an exact distance, until it is moved', () => {
  const sun = add_actor('sun', 5, 5);
  const moon = add_actor('moon', 15, 5);
  for (let i = 0; i < 1000; i++) moon.rotate_around_actor('sun', QUARTER / 9);
  sun.set_position(100, 0);
  moon.rotate_around_actor('sun', 0);
  const { x, y } = moon.get_position();
  expect(Math.hypot(x - 100, y)).toBeCloseTo(10);
  moon.set_position(100, 30);
  moon.rotate_around_actor('sun', QUARTER);
  expect(moon.get_position().x).toBeCloseTo(70);
  expect(moon.get_position().y).toBeCloseTo(0);
});

test('the pen layer stays with its actor, and outlives it', () => {
  const scene = add_actor('first').parent_scene;
  const second = add_actor('second');
  scene.set_brush_target('first');
  scene.set_brush_target('second');
  core.actors.destroy_actor('first');
  expect(scene.get_brush_target()).toBe(second);
  core.actors.destroy_actor('second');
  expect(scene.get_brush_target()).toBeUndefined();
  expect(scene.container.getChildIndex(scene.pen_layer.sprite)).toBe(1);
});

test('layers are counted within the scene', () => {
  for (const id of ['a', 'b', 'c']) add_actor(id);
  core.data.get_internal_actor('c')?.set_z_index(-3);
  core.data.get_internal_actor('a')?.set_z_index(1000);
  expect(core.actors.get_actor_ids()).toEqual(['c', 'b', 'a']);
});

test('an actor that is removed takes its frame and all handles along', () => {
  add_actor('actor');
  const editor = new ActorEditor(core.app, core.data);
  const visible = () => core.app.root.children.filter((mark) => mark.visible).length;
  const without_frame = visible();
  editor.set_target_actor('actor');
  expect(visible()).toBe(without_frame + 2);
  core.actors.destroy_actor('actor');
  expect(visible()).toBe(without_frame);
});
