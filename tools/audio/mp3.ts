import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { createMp3Encoder } from 'wasm-media-encoders';
import { SAMPLE_RATE, type Samples } from './samples.ts';

/**
 * Writes one or two channels with a variable bit rate; `quality` goes from 0 (best) to 9.
 * Decoded, the file begins with 1105 samples (25 ms) of silence and is padded to whole frames of 1152.
 */
export async function write_mp3(path: string, channels: [Samples] | [Samples, Samples], quality = 5) {
  const encoder = await createMp3Encoder();
  encoder.configure({ sampleRate: SAMPLE_RATE, channels: channels.length, vbrQuality: quality });
  // The encoder reuses the memory of each result.
  const parts = [encoder.encode(channels).slice(), encoder.finalize().slice()];
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, Buffer.concat(parts));
}
