import { clamp } from '#app/utils/numbers.ts';
import type { Recording } from '#features/sounds/microphone/audio_recorder.ts';

const IMA_ADPCM = 17;
const BLOCK_HEADER_BYTES = 4;
const INDEX_CHANGES = [-1, -1, -1, -1, 2, 4, 6, 8];
const STEPS = [
  7, 8, 9, 10, 11, 12, 13, 14, 16, 17, 19, 21, 23, 25, 28, 31, 34, 37, 41, 45, 50, 55, 60, 66, 73, 80, 88, 97, 107, 118,
  130, 143, 157, 173, 190, 209, 230, 253, 279, 307, 337, 371, 408, 449, 494, 544, 598, 658, 724, 796, 876, 963, 1060,
  1166, 1282, 1411, 1552, 1707, 1878, 2066, 2272, 2499, 2749, 3024, 3327, 3660, 4026, 4428, 4871, 5358, 5894, 6484,
  7132, 7845, 8630, 9493, 10442, 11487, 12635, 13899, 15289, 16818, 18500, 20350, 22385, 24623, 27086, 29794, 32767,
];

function read_chunks(wav: ArrayBuffer) {
  const chunks = new Map<string, DataView>();
  for (let at = 12; at + 8 <= wav.byteLength; ) {
    const size = Math.min(new DataView(wav).getUint32(at + 4, true), wav.byteLength - at - 8);
    chunks.set(String.fromCharCode(...new Uint8Array(wav, at, 4)), new DataView(wav, at + 8, size));
    at += 8 + size + (size % 2);
  }
  return chunks;
}

/** The samples of a mono IMA ADPCM WAV file, which browsers cannot decode; nothing for any other file. */
export function decode_adpcm(wav: ArrayBuffer): Recording | undefined {
  const chunks = read_chunks(wav);
  const [format, data] = [chunks.get('fmt '), chunks.get('data')];
  if (!format || !data || format.byteLength < 16) return undefined;
  const block_bytes = format.getUint16(12, true);
  const is_mono_adpcm = format.getUint16(0, true) === IMA_ADPCM && format.getUint16(2, true) === 1;
  if (!is_mono_adpcm || block_bytes < BLOCK_HEADER_BYTES) return undefined;

  const samples = new Float32Array(2 * data.byteLength);
  let count = 0;
  for (let start = 0; start + BLOCK_HEADER_BYTES <= data.byteLength; start += block_bytes) {
    let sample = data.getInt16(start, true);
    let index = Math.min(data.getUint8(start + 2), STEPS.length - 1);
    samples[count++] = sample / 0x8000;
    for (let at = start + BLOCK_HEADER_BYTES; at < Math.min(start + block_bytes, data.byteLength); at++) {
      for (const code of [data.getUint8(at) & 15, data.getUint8(at) >> 4]) {
        const change = ((2 * (code & 7) + 1) * (STEPS[index] ?? 0)) >> 3;
        sample = clamp(code & 8 ? sample - change : sample + change, -0x8000, 0x7fff);
        index = clamp(index + (INDEX_CHANGES[code & 7] ?? 0), 0, STEPS.length - 1);
        samples[count++] = sample / 0x8000;
      }
    }
  }
  return { samples: samples.subarray(0, count), sample_rate: format.getUint32(4, true) };
}
