import { type ImageChecks, image_checks } from '#app/images/image_checks.ts';
import { ImageRefusal } from '#app/images/image_refusal.ts';
import { read_as_data_url } from '#app/utils/read_files.ts';
import { load_svg, parse_svg } from '#app/utils/svg.ts';
import type { Size } from '#document/project_document.ts';
import type { SvgDrawing } from './convert_assets.ts';
import type { ConvertedSb3 } from './convert_project.ts';
import { drawn_size } from './drawn_size.ts';
import type { Sb3Message, Sb3Request, SvgAnswer } from './sb3_worker.ts';
import { STAGE_SCALE } from './scratch_values.ts';

/** Its bitmap would take more time and memory than the drawing does on the stage. */
function enlarged(svg: string, { width, height }: Size) {
  const root = parse_svg(svg);
  if (!root.hasAttribute('viewBox')) root.setAttribute('viewBox', `0 0 ${width / STAGE_SCALE} ${height / STAGE_SCALE}`);
  root.setAttribute('width', String(width));
  root.setAttribute('height', String(height));
  return new XMLSerializer().serializeToString(root);
}

async function draw_svg(svg: string, checks: ImageChecks): Promise<SvgDrawing> {
  const { shown } = await checks.drawable_svg(svg);
  const image = await load_svg(shown);
  const { naturalWidth: width, naturalHeight: height } = image;
  if (!width || !height) return { width, height };
  const size = { width: STAGE_SCALE * width, height: STAGE_SCALE * height };
  if (drawn_size(size).width < size.width) return { width, height, svg: enlarged(shown, size) };
  const canvas = new OffscreenCanvas(size.width, size.height);
  // Kept out of the GPU, from which each small image would take long to come back.
  const context = canvas.getContext('2d', { willReadFrequently: true });
  context?.drawImage(image, 0, 0, canvas.width, canvas.height);
  return { width, height, bitmap: canvas.transferToImageBitmap() };
}

async function answer(port: MessagePort, svg: string, checks: ImageChecks) {
  const drawing = await draw_svg(svg, checks).catch((error): SvgAnswer => {
    console.warn('An SVG cannot be drawn', error);
    return error instanceof ImageRefusal ? { refused: error.reason } : undefined;
  });
  port.postMessage(drawing, drawing && 'bitmap' in drawing && drawing.bitmap ? [drawing.bitmap] : []);
}

/** Puts the files where their records name them. */
async function with_files({ files, ...converted }: ConvertedSb3) {
  const read = async ([name, file]: [string, Blob]) => [name, await read_as_data_url(file)] as const;
  const urls = new Map(await Promise.all([...files].map(read)));
  const { theatre, audio = {} } = converted.tpx;
  for (const record of [...Object.values(theatre.styles ?? {}), ...Object.values(audio)]) {
    record.url = urls.get(record.url) ?? '';
  }
  return converted;
}

/**
 * Converts a Scratch 3 file beside the page, which a large one would freeze. Rejects for what is none, and never ends once
 * the signal aborts.
 */
export function convert_sb3(request: Sb3Request, signal: AbortSignal) {
  const worker = new Worker(new URL('./sb3_worker.ts', import.meta.url), { type: 'module' });
  const checks = image_checks();
  return new Promise<ConvertedSb3>((resolve, reject) => {
    worker.onmessage = ({ data, ports: [port] }: MessageEvent<Sb3Message>) => {
      if ('svg' in data) void answer(port as MessagePort, data.svg, checks);
      else if ('tpx' in data) resolve(data);
      else reject(new Error(data.error));
    };
    worker.onerror = reject;
    signal.addEventListener('abort', () => {
      worker.terminate();
      checks.stop();
    });
    worker.postMessage(request);
  })
    .finally(() => worker.terminate())
    .then(with_files);
}
