/** Brings every sound to the same loudness, as ears hear it, without clipping. */
import { amplify, SAMPLE_RATE, type Samples } from '../../audio/samples.ts';
import { sample_count } from './signal.ts';

/** Of the loudest 400 ms, in LUFS, as it is heard from two speakers. */
const LOUDNESS = -14;
/** Leaves room for what MP3 coding adds to the peaks. */
const CEILING = 0.8;

/** The K-weighting of ITU-R BS.1770 at 44.1 kHz: b0, b1, b2, a1, a2 of two biquads. */
const K_WEIGHTING = [
  [1.530841, -2.65098, 1.169079, -1.663655, 0.712595],
  [1, -2, 1, -1.98917, 0.989199],
] as const;

function k_weighted(samples: Samples) {
  return K_WEIGHTING.reduce((input, [b0, b1, b2, a1, a2]) => {
    let [first, second] = [0, 0];
    return input.map((x) => {
      const y = b0 * x + first;
      [first, second] = [b1 * x - a1 * y + second, b2 * x - a2 * y];
      return y;
    });
  }, samples);
}

/** The loudness of each 400 ms, every 50 ms, from the loudest to the quietest. */
export function momentary_loudness(channels: Samples[]) {
  const weighted = channels.map(k_weighted);
  const length = channels[0]?.length ?? 0;
  // Ears add a short sound up over about 200 ms, not over the whole window.
  const window = Math.max(sample_count(0.2), Math.min(length, sample_count(0.4)));
  const levels: number[] = [];
  for (let at = 0; at < length; at += sample_count(0.05)) {
    let energy = 0;
    for (const channel of weighted) for (const sample of channel.subarray(at, at + window)) energy += sample * sample;
    levels.push(-0.691 + 10 * Math.log10((2 * energy) / channels.length / window));
  }
  return levels.sort((a, b) => b - a);
}

export const from_decibels = (decibels: number) => 10 ** (decibels / 20);

/** Turns down what passes the ceiling, from 2 ms before to 30 ms after it. */
function limit(channels: Samples[]) {
  const peak_at = (index: number) => Math.max(...channels.map((channel) => Math.abs(channel[index] ?? 0)));
  const gains = Float32Array.from({ length: channels[0]?.length ?? 0 }, (_, index) =>
    Math.min(1, CEILING / peak_at(index)),
  );
  for (const seconds of [0.03, 0.002]) {
    let gain = 1;
    for (const [index, most] of gains.entries()) {
      gain = Math.min(most, gain + 1 / (seconds * SAMPLE_RATE));
      gains[index] = gain;
    }
    gains.reverse();
  }
  return channels.map((channel) => channel.map((sample, index) => sample * (gains[index] ?? 1)));
}

export function master(channels: Samples[]) {
  let result = channels;
  // The limiter takes some of the gain back.
  for (let round = 0; round < 3; round++) {
    const [loudest = Number.NEGATIVE_INFINITY] = momentary_loudness(result);
    if (!Number.isFinite(loudest)) throw new Error('The sound is silent.');
    result = limit(result.map((channel) => amplify(channel, from_decibels(LOUDNESS - loudest))));
  }
  return result;
}
