/*
 * Turns sound files, made in memory or read from disk, into base64 data URLs and compares the
 * length that declared_length reads from each with the expected one.
 */
import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { encode_wav } from '../microphone/wav.ts';
import { encode_mp3 } from '../recording/mp3.ts';
import { declared_length } from './declared_length.ts';

const url_of = (bytes: Buffer) => `data:audio/any;base64,${bytes.toString('base64')}`;
const url_of_file = async (file: Blob) => url_of(Buffer.from(await file.arrayBuffer()));
/**
 * Twenty seconds: 320,000 samples at 16,000 a second. The rate also leads the MP3 rows to the
 * later versions, whose frames hold 576 samples.
 */
const take = { samples: new Float32Array(20 * 16_000).fill(0.1), sample_rate: 16_000 };
/** Ten bytes, and as much as they announce. */
const tags = Buffer.concat([Buffer.from('ID3\x04\0\0\0\0\x03\0', 'latin1'), Buffer.alloc(3 * 128)]);

test.each([
  ['a WAV file', () => url_of_file(encode_wav(take)), 20],
  ['a recording', async () => url_of_file(await encode_mp3(take)), 20],
  ['a recording with tags', async () => url_of_file(new Blob([tags, await encode_mp3(take)])), 20],
  [
    'an MP3 file of the library',
    async () => url_of(readFileSync('resources/offline/offline_material/sounds/sea_waves.mp3')),
    5,
  ],
  ['another file', async () => url_of(Buffer.alloc(50_000, 'OggS')), undefined],
])('%s says how long it lasts, or nothing', async (_, file, seconds) => {
  // `told &&` lets undefined through as it is; Math.round would make NaN of it and the last row
  // would fail.
  const told = declared_length(await file());
  expect(told && Math.round(told)).toBe(seconds);
});
