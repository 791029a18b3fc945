/*
 * Compares the predicted length of a recording with what the size of its encoded file implies at
 * 128 kbit/s.
 */
import { expect, test } from 'vitest';
import { encode_mp3, mp3_length } from './mp3.ts';

// 1152 samples fill one frame and give 2304; one sample more begins another frame and gives 3456.
test.each([1, 1152, 1153, 90_405])('the length of the file is known before %i samples are encoded', async (count) => {
  const sample_rate = 44_100;
  const { size } = await encode_mp3({ samples: new Float32Array(count), sample_rate });
  expect(mp3_length(count) / sample_rate).toBeCloseTo((size * 8) / 128_000, 3);
});
