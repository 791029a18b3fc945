import { createMp3Encoder } from 'wasm-media-encoders';
import { sleep } from '#app/utils/sleep.ts';
import type { Recording } from '../microphone/audio_recorder.ts';

const FRAME = 1152;

/** How many samples the file of a recording plays: whole frames, and one before them. */
export const mp3_length = (samples: number) => (Math.ceil(samples / FRAME) + 1) * FRAME;

/** An MP3 file of 128 kbit/s. It is encoded second by second, so that the page stays responsive. */
export async function encode_mp3({ samples, sample_rate }: Recording): Promise<Blob> {
  const encoder = await createMp3Encoder();
  encoder.configure({ sampleRate: sample_rate, channels: 1, bitrate: 128 });
  // Copies: the encoder reuses the memory of each result.
  const parts: Uint8Array<ArrayBuffer>[] = [];
  for (let at = 0; at < samples.length; at += sample_rate) {
    parts.push(encoder.encode([samples.subarray(at, at + sample_rate)]).slice());
    await sleep();
  }
  parts.push(encoder.finalize().slice());
  return new Blob(parts, { type: 'audio/mp3' });
}
