import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { EMPTY_PIECE, NOTES, type ToneNote } from '../piece.ts';
import { context } from '../testing/fake_audio.ts';
import { MidiVex, StateEnum } from './midi_vex.ts';

const { sounded } = vi.hoisted(() => ({ sounded: [] as string[] }));
vi.mock('./audio_output.ts', () => import('../testing/fake_audio.ts'));
vi.mock('./resources.ts', () => import('../testing/fake_audio.ts'));
vi.mock('./voices.ts', () => ({ start_note: (_: string, name: string) => void sounded.push(name) }));

const scale = NOTES.slice(0, 8);
const steps = scale.map((name, time): ToneNote => ({ name, time, duration: 1 }));

/** A bar at 120 bpm, and the log of what its listeners are told. */
function create_player(notes = steps) {
  const player = new MidiVex({ ...EMPTY_PIECE, length: 8, tracks: [{ notes }] });
  const log: (string | number)[] = [];
  player.register_event('playing', (_, { step }) => log.push(step));
  for (const type of ['start', 'end', 'stop'] as const) player.register_event(type, () => log.push(type));
  return { player, log };
}

/** Lets the audio clock run on, with the page's timers. */
async function pass(seconds: number) {
  await Promise.resolve();
  for (const end = context.currentTime + seconds; context.currentTime < end; context.currentTime += 0.01) {
    vi.advanceTimersByTime(10);
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  context.currentTime = sounded.length = 0;
});
afterEach(() => vi.useRealTimers());

test.each([
  { busy: 1.2, ends: 2.04, lost: [] },
  { busy: 1.45, ends: 2.04, lost: ['G3'] },
  { busy: 3, ends: 4.04, lost: [] },
])('a 2 s piece on a page that is busy for $busy s ends after $ends s', async ({ busy, ends, lost }) => {
  const { player, log } = create_player();
  player.register_event('end', (_names, _info, time = 0) => log.push(time));
  player.play();
  await Promise.resolve();
  context.currentTime = busy;
  await pass(5);
  expect(log.splice(10, 1)).toEqual([expect.closeTo(ends, 1)]);
  expect(log).toEqual(['start', 0, 1, 2, 3, 4, 5, 6, 7, 'end', 'stop']);
  expect(scale.filter((name) => !sounded.includes(name))).toEqual(lost);
});

test('a pause keeps the place, the part and a held note; a part ends after its last step', async () => {
  const { player, log } = create_player([{ name: 'C4', time: 0, duration: 8 }]);
  player.play_part(2, 5);
  await pass(0.4);
  player.pause();
  await pass(1);
  expect(player.get_midi_info()).toMatchObject({ state: StateEnum.PAUSE, step: 4 });
  expect(log.splice(0)).toEqual(['start', 2, 3]);
  player.play();
  await pass(2);
  expect(log).toEqual(['start', 4, 5, 'end', 'stop']);
  expect(sounded).toEqual(['C4', 'C4']);
  expect(player.get_midi_info()).toMatchObject({ state: StateEnum.STOP, step: 0 });
});

test.each([
  { when: 'before the play', at: 0, expected: [0, 1, 2, 3, 4, 5, 6, 7, 6, 7, 6] },
  {
    when: 'when its end is already with the audio clock',
    at: 1.9,
    expected: [0, 1, 2, 3, 4, 5, 6, 7, 6, 7, 6],
  },
])('a loop set $when strikes its notes again until it is stopped', async ({ at, expected }) => {
  const { player, log } = create_player([{ name: 'C4', time: 6, duration: 2 }]);
  player.play();
  await pass(at);
  player.set_loop(true, 9, 12);
  player.set_loop(true, 6, 100);
  await pass(2.7 - at);
  player.stop();
  expect(log).toEqual(['start', ...expected, 'stop']);
  expect(sounded.length).toBeGreaterThan(1);
  expect(player.get_midi_info().loop_part).toBeUndefined();
});

test.each([
  { played: 'before that is over', at: 1.97, ends: 4.04 },
  { played: 'during its own first step', at: 2.2, ends: 4.04 },
  { played: 'later', at: 2.4, ends: 4.44 },
])('a piece that is to follow another, played $played, ends after $ends s', async ({ at, ends }) => {
  const { player } = create_player();
  const times: (number | undefined)[] = [];
  player.register_event('end', (_names, _info, time) => times.push(time));
  player.play();
  await pass(at);
  player.play_part(0, 8, times[0]);
  await pass(3);
  expect(times).toEqual([2.04, ends].map((time) => expect.closeTo(time, 1)));
});

test('a change during a play holds from the next step on', async () => {
  const { player, log } = create_player();
  player.register_event('end', (_names, _info, time = 0) => log.push(time));
  player.play();
  await pass(0.5);
  player.set_playback_rate(2);
  player.set_instrument('piano');
  await pass(0.8);
  expect(log).toEqual(['start', 0, 1, 2, 3, 4, 5, 6, 7, 'end', expect.closeTo(1.29), 'stop']);
  expect(sounded.slice(-6)).toEqual(scale.slice(2));
});

test('the rate changes the length of the steps, and another piece starts at its own tempo', async () => {
  const { player, log } = create_player();
  player.set_playback_rate_by_bpm(240);
  player.play();
  await pass(1.2);
  expect(log.splice(0)).toHaveLength(11);
  player.update({ midi: { ...player.piece, inst: 'piano' } });
  expect(player.get_midi_info()).toMatchObject({ playback_rate: 1, instrument_name: 'piano' });
  player.play();
  await pass(1.2);
  expect(log).toHaveLength(6);
});
