import { type ImageBudget, image_budget } from '#app/utils/image_budget.ts';
import { load_svg } from '#app/utils/images.ts';
import { drawable_svg } from '#app/utils/read_svg.ts';
import type { SvgDrawing } from './convert_assets.ts';
import type { ConvertedSb3 } from './convert_project.ts';
import type { Sb3Message, Sb3Request } from './sb3_worker.ts';
import { STAGE_SCALE } from './scratch_values.ts';

async function draw_svg(svg: string, budget: ImageBudget): Promise<SvgDrawing> {
  const image = await load_svg(drawable_svg(svg, budget));
  const { naturalWidth: width, naturalHeight: height } = image;
  if (!width || !height) return { width, height };
  budget.add_bitmap(STAGE_SCALE * width, STAGE_SCALE * height, svg.length);
  const canvas = new OffscreenCanvas(STAGE_SCALE * width, STAGE_SCALE * height);
  // Kept out of the GPU, from which each small image would take long to come back.
  const context = canvas.getContext('2d', { willReadFrequently: true });
  context?.drawImage(image, 0, 0, canvas.width, canvas.height);
  return { width, height, bitmap: canvas.transferToImageBitmap() };
}

async function answer(port: MessagePort, svg: string, budget: ImageBudget) {
  const drawing = await draw_svg(svg, budget).catch((error) => console.warn('An SVG cannot be drawn', error));
  port.postMessage(drawing, drawing?.bitmap ? [drawing.bitmap] : []);
}

/**
 * Converts a Scratch 3 file beside the page, which a large one would freeze. Rejects for what is none, and never ends once
 * the signal aborts.
 */
export function convert_sb3(request: Sb3Request, signal: AbortSignal) {
  const worker = new Worker(new URL('./sb3_worker.ts', import.meta.url), { type: 'module' });
  const budget = image_budget(STAGE_SCALE);
  return new Promise<ConvertedSb3>((resolve, reject) => {
    worker.onmessage = ({ data, ports: [port] }: MessageEvent<Sb3Message>) => {
      if ('svg' in data) void answer(port as MessagePort, data.svg, budget);
      else if ('tpx' in data) resolve(data);
      else reject(new Error(data.error));
    };
    worker.onerror = reject;
    signal.addEventListener('abort', () => worker.terminate());
    worker.postMessage(request);
  }).finally(() => worker.terminate());
}
