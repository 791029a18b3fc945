/** Makes images small and takes animations apart, away from the page. One request at a time. */
import { get_gif_frames } from './gif_frames.ts';
import { has_transparency, read_pixels, squeeze_png, to_jpeg, to_png, to_small_png } from './image_codecs.ts';
import { get_kept_size, type ImageRole } from './image_size.ts';

export type ImageRequests = {
  compress: { request: { image: Blob; role: ImageRole }; answer: { image: Blob; is_resize: boolean } };
  split_gif: { request: { file: Blob }; answer: Blob[] };
};

/** A JPEG changes plain colours, which programs look for. A photo has none: its PNG is more than so many times as large. */
const MOST_OF_PLAIN = 3;

async function encode(pixels: ImageData, role: ImageRole) {
  if (has_transparency(pixels)) return to_small_png(pixels);
  const jpeg = await to_jpeg(pixels);
  // Other services take covers and faces, as JPEGs.
  if (role !== 'actor' && role !== 'background') return jpeg;
  const png = await to_png(pixels.data, pixels);
  return png.size < jpeg.byteLength * MOST_OF_PLAIN ? squeeze_png(await png.arrayBuffer()) : jpeg;
}

async function compress({ image, role }: ImageRequests['compress']['request']) {
  const { pixels, is_resize } = await read_pixels(image, (size) => get_kept_size(size, role));
  const bytes = await encode(pixels, role);
  // What was small already would only lose by it.
  if (!is_resize && bytes.byteLength >= image.size) return { image, is_resize };
  // It keeps its type by name: every reader looks at the bytes.
  return { image: new Blob([bytes], { type: image.type }), is_resize };
}

async function split_gif({ file }: ImageRequests['split_gif']['request']) {
  const frames: Blob[] = [];
  for (const { data, ...size } of get_gif_frames(await file.arrayBuffer())) frames.push(await to_png(data, size));
  if (frames.length === 0) throw new Error('The GIF has no frame.');
  return frames;
}

const tasks = { compress, split_gif };

self.onmessage = async ({ data: { task, request } }) => {
  try {
    self.postMessage({ answer: await tasks[task as keyof typeof tasks](request) });
  } catch (error) {
    self.postMessage({ error: String(error) });
  }
};
