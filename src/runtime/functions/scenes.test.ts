// @vitest-environment page
import { beforeEach, expect, test, vi } from 'vitest';
import { build_run_lookups } from '#runtime/control/run_lookups.ts';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, forever, type TestPart, text } from '#vorn/testing';

vi.spyOn(console, 'error').mockImplementation(() => {});
vi.useFakeTimers({ toFake: ['performance'] });
const theatre = open_theatre();
theatre.add_actor('cat', 0, 0, 'one');
theatre.add_actor('dog', 0, 0, 'two');
theatre.add_actor('owl', 0, 0, 'three');
const scenes = {
  one: { id: 'one', screen_name: 'Wood' },
  two: { id: 'two', screen_name: 'Sea' },
  three: { id: 'three', screen_name: 'Sky' },
};
const records = Object.fromEntries(Object.entries(scenes).map(([id, scene]) => [id, { ...scene, styles: [] }]));
build_run_lookups({
  theatre: { scenes: records, actors: {}, groups: {}, styles: {}, scenes_order: ['one', 'two', 'three'] },
} as never);
beforeEach(() => void theatre.stage.scenes.set_current_scene('one'));

const go_to = (screen: TestPart) => block('switch_to_screen', { screen });
const pick = (scene: string) => block('get_current_scene', { scene });

test.each<[string, TestPart, string]>([
  ['number 2', 2, 'two'],
  ['a name', text('Sea'), 'two'],
  ['the next', pick('__next_scene'), 'two'],
  ['the one before the first', pick('__previous_scene'), 'one'],
])('a program goes to a scene by %s', (_, screen, scene) => {
  expect(theatre.run('cat', [go_to(screen)])).toEqual([]);
  expect(theatre.stage.scenes.get_current_scene()).toBe(scene);
});

test.each<[TestPart, string]>([
  [1.5, 'switch_to_screen_num_invalid'],
  [4, 'switch_to_screen_num_invalid'],
  [text('Moon'), 'switch_to_screen_name_invalid'],
  [true, 'switch_to_screen_data_invalid'],
])('a scene that does not exist stops the program: %j', (screen, id) => {
  expect(theatre.run('cat', [go_to(screen)])).toBe(id);
});

/** Also the stage draws these frames. */
function pass_on_stage(frames: number) {
  for (let i = 0; i < frames; i++) {
    theatre.pass_frames(1);
    theatre.stage.app.ticker.update(performance.now());
  }
  return theatre.noted();
}

test('only the hat of the scene that comes begins, and scripts of the scene before end', () => {
  const arrive = (name: string, scene: string) => [block('backdrop_on_change', { sprite: scene }), note(name)];
  theatre.begin([
    entity('cat', [start, go_to(2)], arrive('cat', 'two')),
    entity('dog', arrive('dog', 'two'), arrive('dog at home', 'one')),
  ]);
  theatre.pass_frames(5);
  expect(theatre.noted()).toEqual(['dog']);
  theatre.manager.stop();
});

test('a message is heard in the scene of the sender alone', () => {
  const hear = (name: string) => [block('self_listen', { message: text('go') }), note(name)];
  const send = block('self_broadcast', { message: text('go') });
  theatre.begin([entity('cat', [start, send], hear('cat')), entity('dog', hear('dog')), entity('one', hear('scene'))]);
  theatre.pass_frames(5);
  expect(theatre.noted()).toEqual(['cat', 'scene']);
  theatre.manager.stop();
});

test('a script that goes on asking for the next scene while that comes in does not get the one after', () => {
  const slide = block('set_scene_transition', { transition: 'slide', direction: 'left' });
  theatre.begin([entity('cat', [start, slide, forever(go_to(pick('__next_scene')))])]);
  pass_on_stage(20);
  expect(theatre.stage.scenes.get_current_scene()).toBe('two');
  theatre.manager.stop();
  theatre.stage.scenes.set_transition_type('none');
});

test('with a transition the scripts of the new scene begin when it has come in', () => {
  const slide = block('set_scene_transition', { transition: 'slide', direction: 'left' });
  theatre.begin([
    entity('cat', [start, slide, go_to(2)]),
    entity('dog', [block('backdrop_on_change', { sprite: 'two' }), note('dog')]),
  ]);
  expect(pass_on_stage(25)).toEqual([]);
  expect(pass_on_stage(15)).toEqual(['dog']);
  theatre.manager.stop();
  theatre.stage.scenes.set_transition_type('none');
});
