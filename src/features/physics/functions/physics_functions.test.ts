// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { note } from '#runtime/testing/theatre.ts';
import { block, type TestBlock, text } from '#vorn/testing';
import { box, open_physics_theatre } from '../testing/physics_theatre.ts';

vi.spyOn(console, 'error').mockImplementation(() => {});
// Only `performance` is faked, so timers and promises still run for real. It happens before the
// theatre opens, which all the tests below share.
vi.useFakeTimers({ toFake: ['performance'] });
const { manager, physics, is_webgl, add_actor, begin, pass_frames, noted, error_id } = await open_physics_theatre();

const enable = block('self_enable_physics');
const read = (attribute: string, sprite = '__self') => note(block('get_physics_property', { sprite, attribute }));
const read2 = (property: string) => note(block('physics2_get_property', { sprite: '__self', property }));

/** What a crate of 10 by 10 metres notes in its first frame. */
function run(...script: TestBlock[]) {
  // 100 pixels are 10 metres, so the area is 100 square metres and the starting density of 0.1
  // gives a mass of 10.
  add_actor('crate', box(100));
  begin({ crate: script });
  pass_frames(1);
  // An error takes the place of the notes, so a script that fails unexpectedly shows its error id
  // in the comparison.
  return error_id() ?? noted();
}

// The numbers show the block scales and limits: density 2 is 0.2 in the engine, times 100 square
// metres makes 20, and the axes 3 and -4 make a speed of 5. 'five' is no number, so the mass stays
// 10.
test.each<[TestBlock, string, number]>([
  [block('self_set_friction', { friction: 3 }), 'friction', 1],
  [block('self_set_restitution', { restitution: text('0.25') }), 'restitution', 0.25],
  [block('self_set_density', { density: 2 }), 'mass', 20],
  [block('self_set_mass', { mass: 50000 }), 'mass', 10000],
  [block('self_set_mass', { mass: text('five') }), 'mass', 10],
  [block('self_texture', { texture_type: 'iron' }), 'density', 8],
  [block('set_velocity', { value: 20000, dir: 0 }), 'speed', 10000],
  [block('set_velocity_by_vector', { x_axis: 3, y_axis: -4 }), 'speed', 5],
])('first set: after %j, %s reads %d', (step, attribute, value) => {
  expect(run(enable, step, read(attribute))).toEqual([value]);
});

// Flexibility runs against strength: a fresh body has 2.5 of at most 5, which reads 50. Out of
// range, 500 is clamped to 100, but a mass of 0 is ignored.
test.each<[TestBlock, string, number]>([
  [block('physics2_set_mass', { mass: 0 }), 'mass', 10],
  [block('physics2_set_mass', { mass: 3 }), 'flexibility', 50],
  [block('physics2_set_flexibility', { value: 500 }), 'flexibility', 100],
  [block('physics2_set_flexibility', { value: 1 }), 'flexibility', 1],
  [block('physics2_set_speed', { value: 50, dir: 0 }), 'speed', 12],
  [block('physics2_set_speed', { value: 5, dir: 135 }), 'speed_dir', 135],
  [block('physics2_set_resilience', { restitution: -1 }), 'restitution', 0],
])('second set: after %j, %s reads %d', (step, property, value) => {
  expect(run(step, read2(property))).toEqual([value]);
});

test('a mass set before physics starts, and the friction, outlast a change of the outline', () => {
  const settings = [block('self_set_mass', { mass: 4 }), block('self_set_friction', { friction: 0.7 })];
  const halved = block('set_scale', { scale: 50 });
  // Density is what is kept, not mass: 4 over 100 square metres is 0.04, and at half the scale the
  // area is 25, which leaves 1.
  expect(run(...settings, enable, read('mass'), halved, read('mass'), read('friction'))).toEqual([4, 1, 0.7]);
});

test.each([
  ['a body that stands still', [], 0.1],
  ['no body in a project with the second set', [block('physics2_set_mass', { mass: 1 })], 0],
])('the neighbour of an actor that starts physics has %s', (_, more, friction) => {
  add_actor('neighbour', box(10), 200);
  // The extra block stands after the reading, so it is its presence in the project that counts,
  // not its having run. Without a body the reporter gives 0.
  expect(run(enable, read('friction', 'neighbour'), ...more)).toEqual([friction]);
});

test.each([enable, block('physics2_set_gravity', { value: 10, dir: 0 })])('a background cannot run $type', (step) => {
  add_actor('crate', box(100));
  begin({ scene: [step] });
  pass_frames(1);
  expect(error_id()).toBe('use_physics_blocks_in_scene');
});

test('without WebGL nothing can be soft', () => {
  // Holds for a single query, so the texture block has to be the first to ask, and later tests get
  // the usual answer again.
  is_webgl.mockReturnValueOnce(false);
  expect(run(block('physics2_set_texture', { texture_type: 'soft' }))).toBe('elastic_body_no_support');
});

test.each([
  [2, 10],
  [0, 0],
  [-1, 0],
])('a force for %d seconds lets its script go on at the speed %d', (time, speed) => {
  const force = block('physics2_set_force_in_time', { time, dir: 90, value: 50 });
  run(force, read2('speed'));
  pass_frames(125);
  // A force of 50 is 500 in the engine; on a mass of 10 it adds 50 metres per second each second,
  // so 100 after two seconds, which reads 10. The 125 frames leave a few beyond the 120 steps
  // needed. Times of 0 and below push nothing and do not hold the script up.
  expect(noted()).toEqual([speed]);
});

test('a move of a free body is a push', () => {
  const move = block('self_change_coordinate', { coordinary: 'x', increase: 'increase', value: 12 });
  const [x] = run(enable, move, note(block('get_3', { sprite: '__self', attribute: '0' })));
  expect(x).toBe(0);
  // In metres per second, straight from the body; a block would read this speed as 1.
  expect(physics.get_world('scene')?.get_body('crate')?.get_linear_velocity().x).toBeCloseTo(10);
});

test('tilting the device sets the gravity, until the run ends', () => {
  const tilt = () => window.dispatchEvent(Object.assign(new Event('deviceorientation'), { beta: -4, gamma: 6 }));
  // Copied into a plain object to compare x and y alone; without a world it is empty and the
  // comparison fails instead of throwing.
  const gravity = () => ({ ...physics.get_world('scene')?.world.GetGravity() });
  run(enable, block('set_gravity_by_orientation', { value: 10 }));
  tilt();
  expect(gravity()).toEqual({ x: 20, y: 30 });
  manager.stop();
  begin({ crate: [enable] });
  // The second run never asks for tilting, so a listener left over from the first would show up
  // here as gravity.
  tilt();
  expect(gravity()).toEqual({ x: 0, y: 0 });
});
