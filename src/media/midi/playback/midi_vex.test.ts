import { afterEach, expect, test, vi } from 'vitest';
import { NO_OBB, NOTES } from '../piece.ts';
import { MidiVex } from './midi_vex.ts';

const { context, sounded } = vi.hoisted(() => ({ context: { currentTime: 0 }, sounded: [] as string[] }));
vi.mock('./audio_output.ts', () => ({ get_output: () => ({ context }), activate_audio_context() {} }));
vi.mock('./resources.ts', () => {
  const cache = { init() {}, get: () => [] };
  return { instruments: cache, backing_tracks: cache };
});
vi.mock('./voices.ts', () => ({ start_note: (_: string, name: string) => void sounded.push(name) }));
vi.stubGlobal(
  'GainNode',
  class {
    context = context;
    gain = { setTargetAtTime() {} };
    connect() {}
  },
);
afterEach(() => vi.useRealTimers());

test.each([
  { busy: 0.6, ends: 2.04, lost: [] },
  { busy: 0.95, ends: 2.04, lost: ['E3'] },
  { busy: 3, ends: 4.54, lost: [] },
])('a 2 s piece on a page that is busy for $busy s ends after $ends s', async ({ busy, ends, lost }) => {
  vi.useFakeTimers();
  context.currentTime = sounded.length = 0;
  const names = NOTES.slice(0, 8);
  const notes = names.map((name, time) => ({ name, time, duration: 1 }));
  const player = new MidiVex({ bpm: 120, length: 8, notes, inst: 'game', obb: NO_OBB });
  const steps: number[] = [];
  player.play({ on_step: (step) => steps.push(step) });
  await Promise.resolve();
  for (context.currentTime = busy; player.is_playing; context.currentTime += 0.01) vi.advanceTimersByTime(10);
  expect(context.currentTime).toBeCloseTo(ends, 1);
  expect(names.filter((name) => !sounded.includes(name))).toEqual(lost);
  expect(steps).toEqual([0, 1, 2, 3, 4, 5, 6, 7]);
});
