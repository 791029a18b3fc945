// @vitest-environment page
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { note, open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, forever, type TestBlock, type TestPart, text } from '#vorn/testing';
import { action_update_audio_order } from '../audio_order_state.ts';
import { action_add_audio } from '../audio_state.ts';
import { AudioPlayer } from '../playback/audio_player.ts';
import { audible } from '../testing/fake_howler.ts';
import { note_domain_functions } from './note_functions.ts';
import { sound_domain_functions } from './sound_functions.ts';

vi.mock('howler', () => import('../testing/fake_howler.ts'));
vi.mock('#app/config/client_config.ts', () => ({ get_client_config: () => ({ tv_path: '' }) }));
vi.useFakeTimers({ toFake: ['performance', 'setTimeout', 'clearTimeout'] });
function_groups.add({ sounds: sound_domain_functions, notes: note_domain_functions });
const theatre = open_theatre();
theatre.add_actor('cat');

const names = { a: 'ding', b: 'dong', c: 'ding' };
beforeEach(async () => {
  app_store.dispatch(action_update_audio_order(Object.keys(names)));
  for (const [id, name] of Object.entries(names)) {
    const levels = { volume: 1, playback_rate: 1 };
    app_store.dispatch(action_add_audio({ id, name, ...levels, effects: [], loaded: 'loaded', is_playing: false }));
    AudioPlayer.unload(id);
    await AudioPlayer.load(id, id);
  }
});
afterEach(() => {
  theatre.manager.stop();
  AudioPlayer.stop();
});

function run(frames: number, ...scripts: TestBlock[][]) {
  theatre.begin([entity('cat', ...scripts.map((script) => [start, ...script]))]);
  theatre.pass_frames(frames);
}
const heard = () => audible().map(({ url }) => url);
const sound = (sound_id: string) => block('get_whole_audios', { sound_id });
const play = (audio: TestPart) => block('play_audio_2', { audio });
const play_and_wait = (audio: TestPart) => block('play_audio_and_wait_2', { audio });
const set = (audio_key: string, audio_value: TestPart) =>
  block('set_volume_or_rate_2', { audio: sound('all'), audio_key, audio_value });
const change = (audio_key: string, increase: string, audio_value: number) =>
  block('change_volume_or_rate_2', { audio: sound('a'), audio_key, increase, audio_value });

test.each<[TestPart, string[]]>([
  [sound('c'), ['c']],
  [2, ['b']],
  [2.6, ['c']],
  [text('ding'), ['a']],
  [4, []],
  [text('nothing'), []],
])('%j names the sound %j', (reference, played) => {
  run(3, [play(reference), note('on')]);
  expect([heard(), theatre.noted()]).toEqual([played, ['on']]);
});

test.each([
  [[set('volume', 150)], { volume: 1, rate: 1 }],
  [[set('rate', 1)], { volume: 1, rate: 0.05 }],
  [[set('volume', text('loud'))], { volume: 1, rate: 1 }],
  [[change('volume', 'decrease', 20), change('rate', 'increase', 900)], { volume: 0.8, rate: 4 }],
])('levels stay within their ranges: %#', (blocks, levels) => {
  run(3, [play(1), ...blocks]);
  expect(audible()).toEqual([{ url: 'a', ...levels }]);
});

test('a script waits as long as its sound lasts at its speed', () => {
  run(30, [set('rate', 200), play_and_wait(1), note('over')]);
  expect(theatre.noted()).toEqual([]);
  theatre.pass_frames(6);
  expect(theatre.noted()).toEqual(['over']);
});

test('two scripts that play one sound at the start are both heard, in each run', () => {
  for (const _ of [1, 2]) {
    run(2, [play(1)], [play(1)]);
    expect(heard()).toEqual(['a', 'a']);
    theatre.manager.stop();
    AudioPlayer.stop();
  }
});

test('each of many scripts waits for its own play of a sound', () => {
  run(10, ...Array.from({ length: 20 }, () => [play_and_wait(1), note('over')]));
  expect([heard().length, theatre.noted()]).toEqual([20, []]);
});

test.each([
  ['all', [], ['released']],
  ['a', ['b'], ['released']],
  ['b', ['a'], []],
])('stopping %s leaves %j playing', (stopped, left, noted) => {
  const stop = [block('wait', { time: 0.05 }), block('stop_audio_2', { audio: sound(stopped) })];
  run(10, [play_and_wait(1), note('released')], [play(2)], stop);
  expect([heard(), theatre.noted()]).toEqual([left, noted]);
});

test('the sound of a script that is stopped is heard out', () => {
  run(10, [play_and_wait(1), note('released')], [block('wait', { time: 0.05 }), block('stop', { scope: '2' })]);
  expect([heard(), theatre.noted()]).toEqual([['a'], []]);
});

test.each<{ pace: string; loop: TestBlock[]; voices: number }>([
  { pace: 'each frame', loop: [play(1), play(1)], voices: 1 },
  { pace: 'each second frame', loop: [play(1), block('wait', { time: 0.01 })], voices: 16 },
])('a loop that starts a sound in $pace is heard $voices times at once', ({ loop, voices }) => {
  run(50, [forever(...loop)]);
  expect(heard()).toHaveLength(voices);
});

test('a script strikes a sound anew while another one goes on asking for it', () => {
  run(10, [forever(play(1))], [block('wait', { time: 0.05 }), forever(play(1))]);
  expect(heard()).toEqual(['a', 'a']);
});

test.each<[TestPart, number, string[]]>([
  [block('midi_get', { midi: '39' }), 1, ['40']],
  [95, 1, ['88']],
  [0, 1, ['1']],
  [101, 1, []],
  [-1, 1, []],
  [40, 0, []],
])('the note %j for %d beats plays the key %j', async (num_note, beats, keys) => {
  run(2, [block('midi_play_num_note', { num_note, beats }), note('on')]);
  await vi.advanceTimersByTimeAsync(0);
  expect(heard()).toEqual(keys.map((key) => `tavlon/midi/piano/${key}.mp3`));
  expect(theatre.noted()).toEqual(keys.length > 0 ? [] : ['on']);
});
