import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setImmediate } from 'node:timers/promises';
import { decode as decode_jpeg } from 'jpeg-js';
import UPNG from 'upng-js';
import { z } from 'zod';
import { bad_input, json } from '../input.ts';
import type { Service, ServiceContext } from '../service.ts';
import { sniff_media_type } from '../uploads/media_type.ts';
import { read_upload } from '../uploads/uploads.ts';
import { detect_face, models_folder, type Pixels } from './face_model.ts';
import { signed_in_or, unavailable } from './vendor_errors.ts';

const MODELS = '/face_models';
const MAX_MEGAPIXELS = 4;

function decode(file: Buffer): Pixels {
  if (sniff_media_type(file) === 'image/jpeg')
    return decode_jpeg(file, { useTArray: true, maxResolutionInMP: MAX_MEGAPIXELS });
  // Width and height in the header of a PNG file.
  if (file.readUInt32BE(16) * file.readUInt32BE(20) > MAX_MEGAPIXELS * 1e6) throw new Error('The image is too large.');
  const png = UPNG.decode(new Uint8Array(file).buffer);
  return { width: png.width, height: png.height, data: new Uint8Array(UPNG.toRGBA8(png)[0] ?? []) };
}

function read_image(context: ServiceContext, url: string) {
  try {
    return decode(read_upload(context, url));
  } catch {
    throw bad_input();
  }
}

let last: Promise<unknown> = Promise.resolve();

/** One detection after the other, with all other requests in between: each holds them up for a moment. */
function in_turn<T>(detect: () => Promise<T>) {
  const found = last.then(() => setImmediate()).then(detect);
  last = found.catch(() => {});
  return found;
}

/**
 * Reads a face in an uploaded image. The local models know neither glasses nor face shapes; the proportions of their
 * face mesh differ between images of one person as much as between people.
 */
export const face_detection: Service = (context) => {
  const { app, url, signed_in } = context;
  app.get(`${MODELS}/:name{[a-z]+\\.[a-z]+}`, async (c) => {
    const file = await readFile(join(models_folder(), c.req.param('name'))).catch(() => undefined);
    return file ? c.body(new Uint8Array(file)) : c.notFound();
  });

  app.post(
    '/public-api/baidu-openapi/face_detect',
    signed_in_or(signed_in, '40000003'),
    json({ image_url: z.string() }),
    async (c) => {
      const face = await in_turn(async () => {
        const image = read_image(context, c.req.valid('json').image_url);
        return detect_face(image, `${url}${MODELS}/`).catch((error) => {
          console.warn('Faces cannot be detected:', String(error));
          throw unavailable();
        });
      });
      if (!face) return c.json({ result: null });
      const { age, emotion, gender } = face;
      const unknown = { type: '' };
      const found = {
        age,
        emotion: { type: emotion },
        gender: { type: gender },
        face_shape: unknown,
        glasses: unknown,
      };
      return c.json({ result: { face_list: [found] } });
    },
  );
};
