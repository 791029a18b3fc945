// @vitest-environment page
import { expect, test, vi } from 'vitest';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { open_theatre, start } from '#runtime/testing/theatre.ts';
import { block, entity, forever, type TestBlock } from '#vorn/testing';
import { build_piece, NO_OBB } from '../piece.ts';
import { context } from '../testing/fake_audio.ts';
import { midi_domain_functions } from './midi_functions.ts';
import { find_piece, inject_runtime_data } from './run_pieces.ts';

const { struck } = vi.hoisted(() => ({ struck: [] as number[] }));
vi.mock('../playback/audio_output.ts', () => import('../testing/fake_audio.ts'));
vi.mock('../playback/resources.ts', () => import('../testing/fake_audio.ts'));
vi.mock('../playback/voices.ts', () => ({
  start_note: (_instrument: string, _name: string, time: number) => void struck.push(time),
}));
vi.useFakeTimers();

function_groups.add({ midi: midi_domain_functions });
const theatre = open_theatre();
theatre.add_actor('cat');

const play = block('play_midimusic_till_end', { midimusic: 1 });
const wait = block('wait', { time: 0.1 });

test.each<{ of: string; script: TestBlock[]; gap: number; digits: number }>([
  { of: 'a loop', script: [forever(play)], gap: 0, digits: 5 },
  { of: 'a sequence', script: [play, play, play], gap: 0, digits: 5 },
  { of: 'a loop with a rest', script: [forever(play, wait)], gap: 0.1, digits: 1 },
])('a piece in $of begins $gap s after the end of the one before', async ({ script, gap, digits }) => {
  const data = build_piece([{ name: 'C4', time: 0, duration: 1 }], { bpm: 240, inst: 'game', obb: NO_OBB });
  inject_runtime_data([{ id: 'tune', name: 'tune', data, vol: 100, mode: 0 }]);
  struck.length = 0;
  theatre.begin([entity('cat', [start, ...script])]);
  for (let frame = 0; frame < 200; frame++) {
    theatre.pass_frames(1);
    await Promise.resolve();
    context.currentTime += 0.016;
  }
  theatre.manager.stop();
  const [first = 0, second = 0, third = 0] = struck;
  const length = expect.closeTo(1 + gap, digits);
  expect([second - first, third - second]).toEqual([length, length]);
});

test('the piece of a scene ends when the scene is left', () => {
  const { manager, vorn } = theatre;
  const compiler = vorn.get_compiler();
  const compiled = 'compile' in compiler ? compiler.compile([entity('cat', [start, forever(play)])]) : compiler;
  if (!('result' in compiled)) throw new Error(compiled.message);
  for (const { compiled_block_map, running_group_id } of compiled.result) {
    for (const id of Object.keys(compiled_block_map)) running_group_id[id] = 'first';
  }
  manager.clear();
  manager.load(compiled.result);
  manager.create_singleton_entity_instances();
  manager.run();
  const plays = ['first', 'next'].map((scene) => {
    manager.change_running_group(scene);
    theatre.pass_frames(2);
    return find_piece(1)?.player.is_playing;
  });
  manager.stop();
  expect(plays).toEqual([true, false]);
});
