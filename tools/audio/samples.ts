/** One channel of sound, from -1 to 1. */
export type Samples = Float32Array<ArrayBuffer>;

export const SAMPLE_RATE = 44100;

export const to_mono = ([left, right]: [Samples, Samples]): Samples =>
  left.map((sample, index) => (sample + (right[index] ?? 0)) / 2);

export const peak_of = (samples: Samples) => samples.reduce((peak, sample) => Math.max(peak, Math.abs(sample)), 0);

const rms_of = (samples: Samples) =>
  Math.sqrt(samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length);

export const amplify = (samples: Samples, gain: number): Samples => samples.map((sample) => sample * gain);

/** Cuts off both ends where they stay below that fraction of the peak. */
export function trim_silence(samples: Samples, threshold = 0.003): Samples {
  const floor = peak_of(samples) * threshold;
  const is_audible = (sample: number) => Math.abs(sample) > floor;
  return samples.slice(Math.max(samples.findIndex(is_audible), 0), samples.findLastIndex(is_audible) + 1);
}

/** A sound that is cut off at full level ends with a click. */
export function fade_out(samples: Samples, seconds: number): Samples {
  const length = Math.min(seconds * SAMPLE_RATE, samples.length);
  return samples.map((sample, index) => sample * Math.min((samples.length - index) / length, 1));
}

/** Brings the loudest 200 ms to that RMS level, as far as the peak leaves room: sounds then seem equally loud. */
export function level(samples: Samples, rms = 0.18, max_peak = 0.9): Samples {
  const window = SAMPLE_RATE / 5;
  let loudest = 0;
  for (let at = 0; at < samples.length; at += window / 4) {
    const part = samples.subarray(at, at + window);
    loudest = Math.max(loudest, rms_of(part) * Math.sqrt(part.length / window));
  }
  if (!loudest) throw new Error('The sound is silent.');
  return amplify(samples, Math.min(rms / loudest, max_peak / peak_of(samples)));
}
