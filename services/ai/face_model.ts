/** Estimates age, gender and emotion on this machine, with the models that the "human" package brings along. */
import { createRequire } from 'node:module';
import { dirname, join, sep } from 'node:path';
import type { Human } from '@vladmandic/human';

export type Pixels = { width: number; height: number; data: Uint8Array };

// At run time, and not in the bundle: the packages find their WebAssembly and models beside their files.
const load = createRequire(import.meta.url);
const human_folder = () => join(dirname(load.resolve('@vladmandic/human')), '..');

export const models_folder = () => join(human_folder(), 'models');

let loading: Promise<Human> | undefined;

async function load_human(models_url: string) {
  const library: { Human: typeof Human } = load(join(human_folder(), 'dist', 'human.node-wasm.js'));
  const off = { enabled: false };
  const human = new library.Human({
    backend: 'wasm',
    wasmPath: dirname(load.resolve('@tensorflow/tfjs-backend-wasm')) + sep,
    modelBasePath: models_url,
    // Images have nothing to do with each other.
    cacheSensitivity: 0,
    face: { detector: { rotation: true, maxDetected: 1 }, iris: off },
    body: off,
    hand: off,
    gesture: off,
    filter: off,
  });
  await human.init();
  await human.load();
  // It only logs a model that has failed, and would then find no face in any image.
  if (human.models.loaded().length < 4) throw new Error('The face models could not be loaded.');
  return human;
}

/** The most prominent face, if there is one. The models are fetched from `models_url` on first use. */
export async function detect_face({ width, height, data }: Pixels, models_url: string) {
  loading ??= load_human(models_url).catch((error) => {
    loading = undefined;
    throw error;
  });
  const human = await loading;
  const rgb = data.filter((_, index) => index % 4 < 3);
  const image = human.tf.tensor(rgb, [1, height, width, 3], 'float32');
  try {
    const { face, error } = await human.detect(image);
    if (error) throw new Error(error);
    const [found] = face;
    if (!found?.age) return undefined;
    const gender = found.gender === 'unknown' ? '' : (found.gender ?? '');
    return { age: Math.round(found.age), gender, emotion: found.emotion?.[0]?.emotion ?? '' };
  } finally {
    image.dispose();
  }
}
