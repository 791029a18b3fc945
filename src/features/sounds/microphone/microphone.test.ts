import { expect, test, vi } from 'vitest';
import { open_microphone } from './microphone.ts';
import { resample } from './resample.ts';

test('a browser that takes the microphone only at its own rate records, too', async () => {
  class OwnRateContext {
    readonly sampleRate: number;
    constructor({ sampleRate = 48_000 } = {}) {
      this.sampleRate = sampleRate;
    }
    createMediaStreamSource() {
      if (this.sampleRate !== 48_000) throw new DOMException('', 'NotSupportedError');
      return { context: this };
    }
  }
  vi.stubGlobal('AudioContext', OwnRateContext);
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => ({ getTracks: () => [] }) } });
  const { context } = await open_microphone(new AbortController().signal, 16_000);
  expect(context.sampleRate).toBe(48_000);
});

test.each([
  [48_000, 16_000],
  [48_000, 44_100],
])('a second of a tone recorded at %i Hz is the same second at %i Hz', (from, to) => {
  const tone = (rate: number) =>
    Float32Array.from({ length: rate }, (_, i) => Math.sin((2 * Math.PI * 200 * (i + 0.5)) / rate));
  const [made, wanted] = [resample(tone(from), from, to), tone(to)];
  expect(made).toHaveLength(to);
  expect(Math.max(...made.map((sample, i) => Math.abs(sample - (wanted[i] ?? 0))))).toBeLessThan(0.02);
});
