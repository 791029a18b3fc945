// @vitest-environment page
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import { block, entity, forever, repeat, type TestBlock } from '#vorn/testing';

let theatre: ReturnType<typeof open_theatre>;
let cat: StageActor;
beforeAll(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  theatre = open_theatre();
  Object.assign(theatre.stage.app, { width: 620, height: 900 });
  cat = theatre.add_actor('cat');
  theatre.add_actor('dog', 0, 100);
});
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
  cat.set_position(0, 0);
  cat.set_rotation(0);
  cat.set_scale(1);
});

const rounded = (value: number) => Math.round(value * 10) / 10 + 0;
const place = () => {
  const { x, y } = cat.get_position();
  return [rounded(x), rounded(y), rounded((cat.get_rotation() * 180) / Math.PI)];
};
const turn = (degrees: number) => block('self_point_towards', { degrees });

test.each<[string, TestBlock[], number[]]>([
  ['100 steps at 30 degrees', [turn(30), block('self_go_forward', { steps: 100 })], [86.6, 50, 30]],
  ['turned twice', [turn(170), block('self_rotate', { degrees: 20 })], [0, 0, -170]],
  ['at a point of which one coordinate is no number', [block('self_move_to', { x: Number.NaN, y: 7 })], [0, 7, 0]],
  ['one coordinate set', [block('self_set_position', { coordinary: 'y', value: -5 })], [0, -5, 0]],
  ['changed by an older block', [block('self_change_position', { coordinary: 'x', value: 5 })], [5, 0, 0]],
  [
    'less by a value',
    [block('self_change_coordinate', { coordinary: 'x', increase: 'decrease', value: 5 })],
    [-5, 0, 0],
  ],
  ['facing another actor', [block('self_face_to', { sprite: 'dog' })], [0, 0, 90]],
  ['where another actor is', [block('self_move_specify', { target: 'dog' })], [0, 100, 0]],
  ['around another actor', [block('self_rotate_around', { sprite: 'dog', degrees: 90 })], [100, 100, 90]],
])('an actor ends %s', (_, script, expected) => {
  theatre.run('cat', script);
  expect(place()).toEqual(expected);
});

test.each([
  ['right', [310, 0, 30], 150],
  ['left', [-310, 0, 150], 30],
  ['top', [0, 450, 60], -60],
  ['bottom', [0, -450, -120], 120],
] as const)('an actor bounces off the %s edge like a ball, back onto the stage', (_, [x, y, degrees], expected) => {
  cat.set_position(x, y);
  theatre.run('cat', [turn(degrees), block('self_bounce_off_edge')]);
  const [end_x = 0, end_y = 0, direction] = place();
  expect(direction).toBe(expected);
  const way_in = Math.hypot(x, y) - Math.hypot(end_x, end_y);
  expect(way_in).toBeGreaterThan(5);
  expect(way_in).toBeLessThan(30);
});

const note_edge = (name: string) =>
  block('controls_if', { IF0: block('bump', { sprite1: '__self', sprite2: '__edge' }), DO0: [note(name)] });

test.each([
  ['a ball', [0, 0, 0], 7, 20, [1, 1]],
  ['a large image with long steps', [0, 0, 0], 50, 300, [14, 14]],
  ['an image that turns as it goes', [0, 0, 45], 10, 20, [2, 2]],
  ['one that comes from beyond an edge and runs along it', [-200, 500, 0], 3, 20, [1, 0]],
] as const)('%s bounces, and touches the edge once each time', (_, [x, y, degrees], steps, size, counts) => {
  cat.set_position(x, y);
  cat.set_scale(size / 20);
  const round = [note_edge('before'), block('self_bounce_off_edge'), note_edge('after')];
  const script = [turn(degrees), repeat(100, block('self_go_forward', { steps }), ...round)];
  const heard = [theatre.run('cat', script, { frames: 110 })].flat();
  expect(['before', 'after'].map((name) => heard.filter((one) => one === name).length)).toEqual(counts);
});

test('who has bounced touches the edge also after a second script has let it bounce, and no more where it rests', () => {
  cat.set_position(310, 0);
  const bounces = [start, forever(block('self_bounce_off_edge'))];
  const asks = [start, forever(note(block('bump', { sprite1: '__self', sprite2: '__edge' })))];
  theatre.begin([entity('cat', bounces, bounces, asks)]);
  theatre.pass_frames(20);
  expect([theatre.noted()[0], theatre.noted().at(-1)]).toEqual([true, false]);
  theatre.manager.stop();
});

test('a script waits for a glide, to which others add until it arrives', () => {
  const glide = block('self_glide_coordinate', { coordinary: 'x', increase: 'increase', value: 100, time: 0.16 });
  const push = block('self_change_coordinate', { coordinary: 'x', increase: 'increase', value: 1000 });
  theatre.begin([entity('cat', [start, glide, turn(90)], [start, push])]);
  theatre.pass_frames(6);
  expect(place()).toEqual([1050, 0, 0]);
  theatre.pass_frames(6);
  expect(place()).toEqual([100, 0, 90]);
});

test.each([0.06, 0.1, 0.15, 0.2, 1])('an actor that shakes for %d seconds ends where it began', (time) => {
  theatre.begin([entity('cat', [start, block('self_shake', { time }), turn(90)])]);
  theatre.pass_frames(4);
  const places = new Set([place().join()]);
  for (let i = 0; i < 70; i++) {
    theatre.pass_frames(1);
    places.add(place().join());
  }
  expect(places.size).toBeGreaterThan(1);
  expect(place()).toEqual([0, 0, 90]);
});

test('what is missing stops the program with its message; a scene cannot do what only actors can', () => {
  expect(theatre.run('cat', [block('self_face_to', { sprite: 'gone' })])).toBe('self_face_to');
  expect(theatre.run('cat', [block('self_rotate_around', { sprite: 'gone', degrees: 1 })])).toBe('self_rotate_around');
  expect(theatre.run('scene', [forever(block('self_bounce_off_edge'))])).toBe('use_actor_blocks_in_scene');
});
