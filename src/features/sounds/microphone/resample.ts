/** The same sound at another rate: each new sample is the mean of what it covers. */
export function resample(samples: Float32Array<ArrayBuffer>, from: number, to: number): Float32Array<ArrayBuffer> {
  if (from === to) return samples;
  const step = from / to;
  return Float32Array.from({ length: Math.floor((samples.length * to) / from) }, (_, i) => {
    const [start, end] = [i * step, (i + 1) * step];
    let sum = 0;
    for (let at = Math.floor(start); at < end; at++) {
      sum += (samples[at] ?? 0) * (Math.min(end, at + 1) - Math.max(start, at));
    }
    return sum / step;
  });
}
