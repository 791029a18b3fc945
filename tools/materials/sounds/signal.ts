/** Building blocks for sounds that are computed. Times are seconds, frequencies hertz. */
import { SAMPLE_RATE, type Samples } from '../../audio/samples.ts';

/** A value over time. */
type Curve = (time: number) => number;

export const sample_count = (seconds: number) => Math.round(seconds * SAMPLE_RATE);

/** From -1 to 1, and the same for the same seed: every run of the tool writes the same files. */
export function random_numbers(seed: number) {
  let state = seed;
  return () => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state / 2 ** 31 - 1;
  };
}

/** Passes through the values at equal distances, by equal musical intervals. */
export const glide =
  (seconds: number, ...values: number[]): Curve =>
  (time) => {
    const place = Math.min(time / seconds, 1) * (values.length - 1);
    const [from = 1, to = from] = values.slice(Math.floor(place));
    return from * (to / from) ** (place % 1);
  };

export const frequency_of = (key: number) => 440 * 2 ** ((key - 69) / 12);

/** The amplitude of each harmonic. */
type Timbre = (harmonic: number, frequency: number, time: number) => number;

const sine: Timbre = (n) => Number(n === 1);
export const triangle: Timbre = (n) => (n % 2) / n ** 2;
/** A square wave without its shrill top. */
export const square: Timbre = (n, frequency) => (n % 2) / n / (1 + (frequency / 5000) ** 2);
export const saw: Timbre = (n, frequency) => 1 / n / (1 + (frequency / 4000) ** 2);

/** A voice: harmonics are strong near the formants, the resonances of a mouth. */
export const voice =
  (...formants: Curve[]): Timbre =>
  (n, frequency, time) =>
    formants.reduce((sum, formant) => sum + 1 / (1 + ((frequency - formant(time)) / 260) ** 2), 0) / Math.sqrt(n);

/** Summed from its harmonics, so that it does not alias. */
export function tone(seconds: number, pitch: Curve, timbre = sine): Samples {
  let phase = 0;
  return Float32Array.from({ length: sample_count(seconds) }, (_, index) => {
    const time = index / SAMPLE_RATE;
    const frequency = pitch(time);
    phase += (2 * Math.PI * frequency) / SAMPLE_RATE;
    let sum = 0;
    for (let n = 1; n * frequency < 14_000; n++) sum += timbre(n, n * frequency, time) * Math.sin(n * phase);
    return sum;
  });
}

/** White noise through a state-variable filter. */
export function noise(seconds: number, kind: 'low' | 'band', cutoff: Curve, resonance = 0.8): Samples {
  const random = random_numbers(7);
  let [first, second] = [0, 0];
  return Float32Array.from({ length: sample_count(seconds) }, (_, index) => {
    const g = Math.tan((Math.PI * cutoff(index / SAMPLE_RATE)) / SAMPLE_RATE);
    const band = (first + g * (random() - second)) / (1 + g * (g + 1 / resonance));
    const low = second + g * band;
    [first, second] = [2 * band - first, 2 * low - second];
    return kind === 'low' ? low : band;
  });
}

export const shape = (samples: Samples, gain: Curve): Samples =>
  samples.map((sample, index) => sample * gain(index / SAMPLE_RATE));

/** Rises within `attack`, and falls to nothing at the end; the greater `steepness`, the sooner. */
export function envelope(samples: Samples, steepness: number, attack = 0.002) {
  const seconds = samples.length / SAMPLE_RATE;
  return shape(samples, (time) => Math.min(time / attack, 1) * (1 - time / seconds) ** steepness);
}

/** Lays sounds over each other. */
export function mix(...layers: [samples: Samples, start?: number, gain?: number][]): Samples {
  const sum = new Float32Array(Math.max(...layers.map(([samples, start = 0]) => sample_count(start) + samples.length)));
  for (const [samples, start = 0, gain = 1] of layers) {
    const part = sum.subarray(sample_count(start));
    for (const [index, sample] of samples.entries()) part[index] = (part[index] ?? 0) + sample * gain;
  }
  return sum;
}

/** The sounds one after the other, one every `interval`. */
export const sequence = (interval: number, sounds: Samples[]) =>
  mix(...sounds.map((sound, index): [Samples, number] => [sound, index * interval]));

const COMBS = [1116, 1188, 1277, 1356, 1422, 1491, 1557, 1617];
const ALL_PASSES = [556, 441, 341, 225];

/** Schroeder reverb, without the dry sound. `spread` lengthens the delays, for the other ear. */
export function reverb(dry: Samples, spread = 0): Samples {
  const wet = new Float32Array(dry.length);
  for (const delay of COMBS) {
    const line = new Float32Array(delay + spread);
    let damped = 0;
    for (let at = 0; at < dry.length; at++) {
      const echo = line[at % line.length] ?? 0;
      damped = 0.65 * echo + 0.35 * damped;
      line[at % line.length] = (dry[at] ?? 0) * 0.015 + damped * 0.84;
      wet[at] = (wet[at] ?? 0) + echo;
    }
  }
  for (const delay of ALL_PASSES) {
    const line = new Float32Array(delay + spread);
    for (let at = 0; at < wet.length; at++) {
      const [input, echo] = [wet[at] ?? 0, line[at % line.length] ?? 0];
      line[at % line.length] = input + echo * 0.5;
      wet[at] = echo - input;
    }
  }
  return wet;
}
