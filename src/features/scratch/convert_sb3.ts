import { is_quick_svg, with_namespace } from '#app/images/image_checks.ts';
import { read_as_data_url } from '#app/utils/read_files.ts';
import { load_svg, parse_svg, svg_of_bitmap } from '#app/utils/svg.ts';
import type { Size } from '#document/project_document.ts';
import type { SvgDrawing } from './convert_assets.ts';
import type { ConvertedSb3 } from './convert_project.ts';
import { drawn_size } from './drawn_size.ts';
import type { Sb3Message, Sb3Request } from './sb3_worker.ts';
import { STAGE_SCALE } from './scratch_values.ts';
import { start_of_svg } from './svg_start.ts';

/** Its bitmap would take more time and memory than the drawing does on the stage. */
function enlarged(svg: string, { width, height }: Size) {
  const root = parse_svg(svg);
  if (!root.hasAttribute('viewBox')) root.setAttribute('viewBox', `0 0 ${width / STAGE_SCALE} ${height / STAGE_SCALE}`);
  root.setAttribute('width', String(width));
  root.setAttribute('height', String(height));
  return new XMLSerializer().serializeToString(root);
}

const on_stage = ({ width, height }: Size) => ({ width: STAGE_SCALE * width, height: STAGE_SCALE * height });

/** What may take long is tried out only when the project opens, which keeps it and names it. Its first tag gives its size. */
async function leave_as_it_is(svg: string): Promise<SvgDrawing> {
  const { naturalWidth: width, naturalHeight: height } = await load_svg(`${start_of_svg(svg)}/>`);
  const url = await read_as_data_url(new Blob([svg], { type: 'image/svg+xml' }));
  return { width, height, svg: svg_of_bitmap(url, on_stage({ width, height })) };
}

async function draw_svg(text: string): Promise<SvgDrawing> {
  const svg = with_namespace(text);
  if (!(await is_quick_svg(svg))) return leave_as_it_is(svg);
  const image = await load_svg(svg);
  const { naturalWidth: width, naturalHeight: height } = image;
  if (!width || !height) return { width, height };
  const size = on_stage({ width, height });
  if (drawn_size(size).width < size.width) return { width, height, svg: enlarged(svg, size) };
  const canvas = new OffscreenCanvas(size.width, size.height);
  // Kept out of the GPU, from which each small image would take long to come back.
  const context = canvas.getContext('2d', { willReadFrequently: true });
  context?.drawImage(image, 0, 0, canvas.width, canvas.height);
  return { width, height, bitmap: canvas.transferToImageBitmap() };
}

async function answer(port: MessagePort, svg: string) {
  const drawing = await draw_svg(svg).catch((error) => {
    console.warn('An SVG cannot be drawn', error);
    return undefined;
  });
  port.postMessage(drawing, drawing?.bitmap ? [drawing.bitmap] : []);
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
  return new Promise<ConvertedSb3>((resolve, reject) => {
    worker.onmessage = ({ data, ports: [port] }: MessageEvent<Sb3Message>) => {
      if ('svg' in data) void answer(port as MessagePort, data.svg);
      else if ('tpx' in data) resolve(data);
      else reject(new Error(data.error));
    };
    worker.onerror = reject;
    signal.addEventListener('abort', () => worker.terminate());
    worker.postMessage(request);
  })
    .finally(() => worker.terminate())
    .then(with_files);
}
