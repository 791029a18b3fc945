import { clamp } from '#app/utils/numbers.ts';
import type { Recording } from './audio_recorder.ts';

const HEADER_SIZE = 44;

/** A WAV file of 16-bit PCM. */
export function encode_wav({ samples, sample_rate }: Recording): Blob {
  const data_size = 2 * samples.length;
  const view = new DataView(new ArrayBuffer(HEADER_SIZE + data_size));
  const write_text = (at: number, text: string) => new Uint8Array(view.buffer).set(new TextEncoder().encode(text), at);
  write_text(0, 'RIFF');
  view.setUint32(4, HEADER_SIZE - 8 + data_size, true);
  write_text(8, 'WAVEfmt ');
  view.setUint32(16, 16, true); // size of the format chunk
  view.setUint16(20, 1, true); // PCM
  view.setUint16(22, 1, true); // channels
  view.setUint32(24, sample_rate, true);
  view.setUint32(28, 2 * sample_rate, true); // bytes per second
  view.setUint16(32, 2, true); // bytes per sample
  view.setUint16(34, 16, true); // bits per sample
  write_text(36, 'data');
  view.setUint32(40, data_size, true);
  for (const [index, sample] of samples.entries()) {
    view.setInt16(HEADER_SIZE + 2 * index, Math.round(clamp(sample, -1, 1) * 0x7fff), true);
  }
  return new Blob([view], { type: 'audio/wav' });
}
