// @vitest-environment page
import { Mesh } from 'pixi.js';
import { describe, expect, test, vi } from 'vitest';
import { note } from '#runtime/testing/theatre.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import { block, forever, type TestBlock } from '#vorn/testing';
import { ball, box, type Costume, open_physics_theatre } from './testing/physics_theatre.ts';

vi.useFakeTimers({ toFake: ['performance'] });
// The engine sorts particles with random pivots, which would make no two runs alike.
let seed = 1;
Math.random = () => {
  seed = (seed * 16_807) % 2_147_483_647;
  return seed / 2_147_483_647;
};
const { stage, manager, physics, mouse, add_actor, begin, pass_frames, noted } = await open_physics_theatre();

const FLOOR = -450;
const gravity = block('physics2_set_gravity', { value: 10, dir: -90 });
const bounds = (physics_bound_type: string) => block('physics2_set_boundary', { physics_bound_type });
const drop = [gravity, bounds('bottom_bound')];
const may_turn = block('physics2_allow_rotate', { is_allow: 'true' });
const held_still = block('physics2_enable_force', { is_enable: 'false' });
const texture = (texture_type: string) => block('physics2_set_texture', { texture_type });
const wait = (time: number) => block('wait', { time });
const height_of = (actor: StageActor) => actor.get_position().y - FLOOR;
/** Where the corners of a soft image are drawn, y down. */
const heights_in_image = ({ wrapper }: StageActor) =>
  (wrapper.children.find((child) => child instanceof Mesh) as Mesh).geometry.positions.filter((_, i) => i % 2 === 1);

test.each([
  [60, 'floor'],
  [20, 'floor'],
  [60, 'paddle that a script moves'],
  [20, 'paddle that a script moves'],
])('at %i frames a second, a ball touches the %s once for each bounce', (rate, what) => {
  const actor = add_actor('crate', ball(30));
  const paddle = add_actor('paddle', box(200, 20), 0, FLOOR - 10);
  begin({ paddle: [held_still], crate: [...drop, block('physics2_set_resilience', { restitution: 1 })] });
  const touches = Array.from({ length: 10 * rate }, (_, frame) => {
    pass_frames(1, rate);
    if (what === 'floor') return actor.body?.touches_edge() ?? false;
    paddle.set_position_x(frame % 20);
    return actor.body?.touches_actor('paddle') ?? false;
  });
  expect(touches.filter((is_touching, frame) => is_touching && !touches[frame - 1])).toHaveLength(5);
});

test('the block for bouncing leaves a body alone that walls hold', () => {
  const actor = add_actor('crate', ball(30));
  actor.set_rotation(-0.7);
  begin({ crate: [...drop, texture('hard'), forever(block('self_bounce_off_edge'))] });
  pass_frames(180);
  expect(height_of(actor)).toBeCloseTo(30, 0);
  expect(actor.get_rotation()).toBeCloseTo(-0.7);
});

describe.each([
  ['hard', 1],
  ['soft', 8],
])('a %s body', (kind, tolerance) => {
  const expect_near = (value: number, wanted: number) => expect(Math.abs(value - wanted)).toBeLessThan(tolerance);

  test('comes to rest on the floor, knows that it touches it, and falls on when the floor goes', () => {
    const actor = add_actor('crate', box(60));
    const touches = (sprite2: string) => note(block('bump', { sprite1: '__self', sprite2 }));
    const asks = [touches('__edge_bottom'), touches('__edge'), touches('__edge_left')];
    begin({ crate: [...drop, texture(kind), wait(3), ...asks, bounds('not_bound')] });
    pass_frames(180);
    expect_near(height_of(actor), 30);
    pass_frames(60);
    expect(noted()).toEqual([true, true, false]);
    expect(actor.has_left_stage()).toBe(true);
  });

  test.each(['__edge_bottom', 'shelf'])('passes through %s when it must not bump with it', (sprite) => {
    const actor = add_actor('crate', box(60), sprite === 'shelf' ? 0 : 200);
    add_actor('shelf', box(200, 20), 0, -200);
    const forbid = block('physics2_forbid_bump_with', { sprite, is_bump: 'false' });
    begin({ shelf: [held_still], crate: [...drop, texture(kind), forbid] });
    pass_frames(180);
    if (sprite === 'shelf') expect_near(height_of(actor), 30);
    else expect(actor.has_left_stage()).toBe(true);
  });

  test('follows the pointer that drags it, and falls when it is let go', () => {
    const actor = add_actor('crate', box(60));
    const is_dragging = vi.spyOn(actor, 'is_dragging').mockReturnValue(true);
    Object.assign(mouse, { x: 0, y: 0 });
    begin({ crate: [...drop, texture(kind)] });
    pass_frames(2);
    Object.assign(mouse, { x: 150, y: 200 });
    pass_frames(90);
    expect(Math.hypot(actor.get_position().x - 150, actor.get_position().y - 200)).toBeLessThan(15);
    is_dragging.mockReturnValue(false);
    pass_frames(240);
    expect_near(height_of(actor), 30);
  });

  test('goes where a script puts it, at the size that it is given', () => {
    const actor = add_actor('crate', box(60));
    begin({ crate: [...drop, texture(kind)] });
    pass_frames(180);
    actor.set_position(100, -300);
    pass_frames(1);
    actor.set_scale(1.5);
    pass_frames(180);
    expect(actor.get_position().x).toBeGreaterThan(60);
    expect_near(height_of(actor), 45);
  });

  test.each<[string, Costume, number]>([
    ['an empty costume', { ...box(50), has_pixel: () => false }, 1],
    ['one pixel', box(1), 1],
    ['no size', box(50), 0],
  ])('with %s still lands on the floor', (_, costume, scale) => {
    const actor = add_actor('speck', costume);
    actor.set_scale(scale);
    begin({ speck: [...drop, texture(kind)] });
    pass_frames(240);
    expect(height_of(actor)).toBeGreaterThan(0);
    expect(height_of(actor)).toBeLessThan(20);
  });

  test('has clones that are bodies of their own, which go with them', () => {
    const actor = add_actor('crate', box(60), 0, FLOOR + 32);
    const joins: TestBlock[] = [
      block('physics2_enable_force', { is_enable: 'true' }),
      block('physics2_set_actor_as', { physics_body_type: 'attend_physics_world' }),
      texture(kind),
    ];
    const life = [block('self_move_to', { x: 0, y: -300 }), ...joins, wait(3), block('dispose_clone')];
    begin({ crate: [...drop, texture(kind), block('mirror', { sprite: '__self' })] }, [
      block('start_as_a_mirror', { DO: life }),
    ]);
    pass_frames(170);
    const clone = [...stage.data.actors.values()].find((one) => one.get_is_clone()) as StageActor;
    const [mine, its] = [actor.get_position(), clone.get_position()];
    expect(Math.hypot(its.x - mine.x, its.y - mine.y)).toBeGreaterThan(50);
    expect(height_of(clone)).toBeGreaterThan(20);
    expect(height_of(clone)).toBeLessThan(110);

    const world = physics.get_world('scene');
    const count = () => [world?.world.GetBodyCount(), world?.particle_system.GetParticleGroupCount()];
    expect(count()).toEqual([3, kind === 'soft' ? 2 : 0]);
    pass_frames(120);
    expect(count()).toEqual([2, kind === 'soft' ? 1 : 0]);
    expect_near(height_of(actor), 30);
  });
});

test('a ball rolls down a slope that is drawn as a thin line', () => {
  add_actor('slope', { ...box(500, 100), has_pixel: (x, y) => Math.abs(y - x / 5) < 2 });
  const actor = add_actor('ball', ball(30), -200, 75);
  begin({ slope: [held_still], ball: [gravity, may_turn, block('physics2_set_roughness', { friction: 1 })] });
  pass_frames(90);
  const { x, y } = actor.get_position();
  const way = x + 200;
  expect(way).toBeGreaterThan(100);
  expect(Math.abs(y - (32 - x / 5))).toBeLessThan(3);
  // Without slipping it turns once for each length of its circumference.
  const angle = physics.get_world('scene')?.get_body('ball')?.get_current_physics_body().get_rotation() ?? 0;
  expect(angle / (way / 30)).toBeCloseTo(1, 1);
});

test('ten crates stack and stay still; they fall when the lowest is taken away', () => {
  const crates = Array.from({ length: 10 }, (_, i) => add_actor(`crate ${i}`, box(60), i % 3, FLOOR + 35 + 70 * i));
  begin(Object.fromEntries(crates.map(({ id }) => [id, [...drop, may_turn]])));
  pass_frames(600);
  const places = crates.map((crate) => crate.get_position());
  pass_frames(60);
  expect(crates.map((crate) => crate.get_position())).toEqual(places);
  const top = crates[9] as StageActor;
  expect(Math.abs(height_of(top) - 570)).toBeLessThan(3);
  crates[0]?.set_position_x(200);
  pass_frames(30);
  expect(height_of(top)).toBeLessThan(520);
});

test('a body that is moved and loses parts within a frame leaves the others falling', () => {
  add_actor('pair', { ...box(120, 60), has_pixel: (x) => Math.abs(x - 60) > 20 });
  const crate = add_actor('crate', box(60));
  const lose_parts = [block('self_move_to', { x: 0, y: 20 }), gravity, block('set_scale', { scale: 1 }), gravity];
  begin({ crate: drop, pair: [gravity, ...lose_parts] });
  pass_frames(180);
  expect(height_of(crate)).toBeLessThan(32);
});

test('a soft image flattens on landing, takes no effects, and is its sprite again after the stop', () => {
  const actor = add_actor('jelly', box(120));
  begin({ jelly: [...drop, texture('soft'), block('self_set_effect_2', { scope: '0', val: 50 })] });
  const heights = Array.from({ length: 240 }, () => {
    pass_frames(1);
    const ys = heights_in_image(actor);
    return Math.max(...ys) - Math.min(...ys);
  });
  expect(Math.abs((heights[10] ?? 0) - 120)).toBeLessThan(3);
  expect(Math.min(...heights)).toBeLessThan(100);
  expect(heights.at(-1)).toBeGreaterThan(108);
  expect(actor.sprite.filters ?? []).toEqual([]);
  manager.stop();
  expect(actor.wrapper.children).toEqual([actor.sprite]);
  expect(actor.sprite.culled).toBe(false);
});

test.each([1, 50, 100])('a coin lies on a jelly of flexibility %i, and touches it', (value) => {
  const jelly = add_actor('jelly', box(150), 0, FLOOR + 75);
  const coin = add_actor('coin', box(20), 0, FLOOR + 170);
  const touches = note(block('bump', { sprite1: '__self', sprite2: 'jelly' }));
  begin({
    jelly: [...drop, texture('soft'), block('physics2_set_flexibility', { value })],
    coin: [gravity, wait(3), touches],
  });
  pass_frames(200);
  expect(coin.get_position().y - 10 + Math.min(...heights_in_image(jelly))).toBeLessThan(6);
  expect(noted()).toEqual([true]);
});

test.each([-20, 0, 20])('a plank that falls on a jelly, %i beside its middle, does not slide off', (x) => {
  add_actor('jelly', box(160), 0, FLOOR + 80);
  const plank = add_actor('plank', box(140, 30), x, FLOOR + 300);
  begin({ jelly: [...drop, texture('soft')], plank: [gravity] });
  pass_frames(400);
  expect(height_of(plank)).toBeGreaterThan(150);
});

test.each([
  ['crate', 'x', 5, true],
  ['shelf', 'x', 5, true],
  ['crate', 'y', -155, false],
  ['shelf', 'x', 300, false],
])(
  'a crate lies on a shelf; when a script has put the %s at %s %i, they touch: %s',
  (id, coordinary, value, wanted) => {
    add_actor('shelf', box(200, 20), 0, -200);
    add_actor('crate', box(60), 0, -150);
    const moves = (one: string) => (one === id ? [block('self_set_position', { coordinary, value })] : []);
    const touches = note(block('bump', { sprite1: '__self', sprite2: 'shelf' }));
    begin({ shelf: [held_still, wait(2), ...moves('shelf')], crate: [gravity, wait(2), ...moves('crate'), touches] });
    pass_frames(130);
    expect(noted()).toEqual([wanted]);
  },
);

test('a soft actor of any size gets a bounded number of particles', () => {
  add_actor('giant', box(160)).set_scale(1000);
  begin({ giant: [gravity, texture('soft')] });
  pass_frames(2);
  expect(physics.get_world('scene')?.particle_system.GetParticleCount()).toBeLessThan(1500);
});
