// @vitest-environment page
import { afterEach, expect, test, vi } from 'vitest';
import { sleep } from '#app/utils/sleep.ts';
import { run_open_hooks } from '#document/project_hooks.ts';
import { open_project } from '#document/testing/open_project.ts';
import { install_midi } from './midi_feature.ts';
import { build_piece, type InstrumentEnum, NO_OBB } from './piece.ts';
import { instruments } from './playback/resources.ts';

vi.mock('./playback/audio_output.ts', () => ({
  get_output: () => ({ context: { decodeAudioData: async () => ({}) } }),
}));
vi.mock('#app/config/client_config.ts', () => ({ get_client_config: () => ({ tv_path: '' }) }));
vi.spyOn(console, 'warn').mockImplementation(() => {});
install_midi();
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each<[string, InstrumentEnum, number, boolean]>([
  ['has arrived', 'guitar', 3000, true],
  ['does not answer', 'dream', 1_000_000, false],
])('a project opens when the instrument of its tune %s', async (_, inst, pause, is_there) => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async (_url: string, { signal }: RequestInit) => {
    await Promise.race([sleep(pause), new Promise((_, fail) => signal?.addEventListener('abort', fail))]);
    return new Response('sound');
  });
  const data = build_piece([{ name: 'C4', time: 0, duration: 1 }], { bpm: 120, inst, obb: NO_OBB });
  const tune = { id: 'tune', name: 'tune', data, vol: 100, mode: 0 };
  const on_open = vi.fn();
  run_open_hooks({ ...open_project(), midimusic: [['tune', tune]], midi_order: ['tune'] }).then(on_open);
  await vi.advanceTimersByTimeAsync(2000);
  expect(on_open).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(on_open).toHaveBeenCalled();
  expect(instruments.get(inst) !== undefined).toBe(is_there);
});
