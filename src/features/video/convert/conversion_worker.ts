/** Turns an MP4 file into an MP3 sound track and JPEG sprite sheets. */
import { AudioSampleSink, BlobSource, Input, type InputVideoTrack, MP4, type VideoSample } from 'mediabunny';
import { createMp3Encoder } from 'wasm-media-encoders';
import type { Size } from '#document/project_document.ts';
import { decode_frames } from './decode_frames.ts';
import { cell_of, FRAME_RATE, lay_out_sheets } from './frame_sheets.ts';

export type ConversionRequest = { file: Blob; frame: Size };
export type Conversion = { sound: Blob; sheets: { image: Blob; count: number }[] };
export type ConversionAnswer = Conversion | { error: string };

/** In kbit/s: of the rates that MP3 has, the nearest to 50. */
const BITRATE = 48;
const JPEG_QUALITY = 0.85;

async function extract_sound(input: Input) {
  const track = await input.getPrimaryAudioTrack();
  if (!track) throw new Error('The clip has no sound track.');
  const encoder = await createMp3Encoder();
  // Copies: the encoder reuses the memory of each result.
  const parts: Uint8Array<ArrayBuffer>[] = [];
  for await (const sample of new AudioSampleSink(track).samples()) {
    const channels = sample.numberOfChannels > 1 ? 2 : 1;
    // Only the decoder knows the real format; the container's may be that of an AAC core.
    if (parts.length === 0) encoder.configure({ sampleRate: sample.sampleRate, channels, bitrate: BITRATE });
    const planes = Array.from({ length: channels }, () => new Float32Array(sample.numberOfFrames));
    for (const [planeIndex, plane] of planes.entries()) sample.copyTo(plane, { planeIndex, format: 'f32-planar' });
    sample.close();
    parts.push(encoder.encode(planes).slice());
  }
  return new Blob([...parts, encoder.finalize().slice()], { type: 'audio/mp3' });
}

/** The frame that shows at each of the times, to be used before the next one is asked for. */
async function* frames_at(track: InputVideoTrack, times: number[]) {
  const waiting = [...times];
  let shown: VideoSample | undefined;
  for await (const next of decode_frames(track)) {
    while (waiting[0] !== undefined && waiting[0] < next.timestamp) {
      waiting.shift();
      yield shown ?? next;
    }
    shown?.close();
    shown = next;
    if (waiting.length === 0) break;
  }
  for (const _ of waiting) if (shown) yield shown;
  shown?.close();
}

async function extract_sheets(input: Input, frame: Size) {
  const track = await input.getPrimaryVideoTrack();
  if (!track) throw new Error('The clip has no video track.');
  const start = Math.max(await track.getFirstTimestamp(), 0);
  const frame_count = Math.max(Math.round(((await track.computeDuration()) - start) * FRAME_RATE), 1);
  const times = Array.from({ length: frame_count }, (_, index) => start + index / FRAME_RATE);
  const frames = frames_at(track, times);
  const sheets: Conversion['sheets'] = [];
  for (const { width, height, count } of lay_out_sheets(frame, frame_count)) {
    const canvas = new OffscreenCanvas(width, height);
    // In memory: the whole sheet would otherwise have to be read back from the GPU.
    const context = canvas.getContext('2d', {
      alpha: false,
      willReadFrequently: true,
    }) as OffscreenCanvasRenderingContext2D;
    context.imageSmoothingQuality = 'medium';
    for (let index = 0; index < count; index++) {
      const { value: sample } = await frames.next();
      if (!sample) throw new Error('No frame can be decoded.');
      const { x, y } = cell_of(frame, index);
      sample.draw(context, x, y, frame.width, frame.height);
    }
    sheets.push({ image: await canvas.convertToBlob({ type: 'image/jpeg', quality: JPEG_QUALITY }), count });
  }
  return sheets;
}

const answer = (message: ConversionAnswer) => self.postMessage(message);

self.onmessage = async ({ data: { file, frame } }: MessageEvent<ConversionRequest>) => {
  try {
    const input = new Input({ source: new BlobSource(file), formats: [MP4] });
    const [sound, sheets] = await Promise.all([extract_sound(input), extract_sheets(input, frame)]);
    answer({ sound, sheets });
  } catch (error) {
    answer({ error: String(error) });
  }
};
