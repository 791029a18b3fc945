/** The samples of the instruments and the backing tracks. Each is decoded once, when it is first asked for. */

import { get_client_config } from '#app/config/client_config.ts';
import { load_once } from '#app/utils/load_once.ts';
import { fetch_file } from '#assets/resources/fetch_file.ts';
import { type InstrumentEnum, key_of, NO_OBB, NOTES } from '../piece.ts';
import { get_output } from './audio_output.ts';
import { trace } from './trace.ts';

export const midi_url = (path: string) => `${get_client_config().tv_path}tavlon/midi/${path}`;

export async function fetch_midi_file(path: string) {
  const file = await fetch_file(midi_url(path));
  if (!file) throw new Error(`${path} could not be loaded.`);
  return file.arrayBuffer();
}

async function decode(path: string) {
  const file = await fetch_midi_file(path);
  return get_output().context.decodeAudioData(file);
}

/** What fails to load stays absent, and is tried again by the next `init`. */
function create_cache<Name extends string, Value>(load: (name: Name) => Promise<Value>) {
  const values = new Map<Name, Value>();
  const fill = load_once(async (name: Name) => void values.set(name, await load(name)));
  return {
    get: (name: Name) => values.get(name),
    init: (name: Name) => fill(name).catch(console.warn),
  };
}

export type Sample = { key: number; buffer: AudioBuffer };

/** The synthesizer has no samples. */
export const instruments = create_cache(async (name: InstrumentEnum): Promise<Sample[]> => {
  const load = async (note: string) => ({ key: key_of(note), buffer: await decode(`soundfont/${name}/${note}.mp3`) });
  const samples = await Promise.all(name === 'midi' ? [] : NOTES.map(load));
  trace(`${name} loaded`);
  return samples;
});

export const backing_tracks = create_cache(async (name: string) =>
  name === NO_OBB ? undefined : decode(`obb/v1/${name}.mp3`),
);
