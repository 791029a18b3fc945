import { readFileSync, writeFileSync } from 'node:fs';
import { write_mp3 } from '../../audio/mp3.ts';
import { SAMPLE_RATE, type Samples } from '../../audio/samples.ts';

const SAMPLES_PER_FRAME = 1152;
const ENCODER_DELAY = 576;
/** By the index in a frame's header, in kbit/s. */
const BIT_RATES = [0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320];
const INFO_BIT_RATE = 5;

function frame_length(third_byte: number) {
  const bit_rate = BIT_RATES[third_byte >> 4];
  if (!bit_rate) throw new Error('This is no MP3 frame.');
  return Math.floor((144_000 * bit_rate) / SAMPLE_RATE) + ((third_byte >> 1) & 1);
}

/** The Xing and LAME tags, which tell a decoder how many samples at both ends are not part of the sound. */
function info_frame(audio: Buffer, sample_count: number, is_mono: boolean) {
  let frames = 0;
  for (let at = 0; at < audio.length; at += frame_length(audio.readUInt8(at + 2))) frames++;
  const frame = Buffer.alloc(frame_length(INFO_BIT_RATE << 4));
  frame.set([0xff, 0xfb, INFO_BIT_RATE << 4, audio.readUInt8(3) & 0xc0]);
  const xing = frame.subarray(is_mono ? 21 : 36);
  xing.write('Xing');
  xing.writeUInt32BE(0b11, 4); // the counts of frames and of bytes follow
  xing.writeUInt32BE(frames, 8);
  xing.writeUInt32BE(frame.length + audio.length, 12);
  const lame = xing.subarray(16);
  lame.write('LAME3.100');
  const padding = frames * SAMPLES_PER_FRAME - ENCODER_DELAY - sample_count;
  lame.writeUIntBE((ENCODER_DELAY << 12) | padding, 21, 3);
  return frame;
}

/** Writes an MP3 file that decodes to exactly these samples: no silence in front, and no gap in a loop. */
export async function write_gapless_mp3(path: string, [left, right]: Samples[]) {
  if (!left) throw new Error('A sound needs a channel.');
  await write_mp3(path, right ? [left, right] : [left]);
  const audio = readFileSync(path);
  writeFileSync(path, Buffer.concat([info_frame(audio, left.length, !right), audio]));
}
