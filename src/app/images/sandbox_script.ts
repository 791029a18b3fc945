/** Runs in the frame of `svg_sandbox.ts`, which can do nothing but read and draw. */
import { is_plain_svg } from './plain_svg.ts';

export type DrawRequest = {
  url: string;
  /** The longer side of the bitmap in pixels. */
  side: number;
  /** The ms in which the image must be drawn to need none. */
  quick: number;
};

/** Whether the SVG is plain, and its image drawn in a moment. */
export type QuickRequest = DrawRequest & { source: string };

export type Drawing = {
  width: number;
  height: number;
  /** Ms. */
  time: number;
  /** Of a drawing that takes long or moves. */
  bitmap?: Blob;
};

async function load(url: string) {
  const start = performance.now();
  const image = new Image();
  await new Promise((resolve, reject) => {
    image.onload = resolve;
    image.onerror = reject;
    image.src = url;
  });
  return { image, load_time: performance.now() - start };
}

async function draw({ url, side, quick }: DrawRequest, is_load_free = false): Promise<Drawing | 'broken'> {
  try {
    const { image, load_time } = await load(url);
    const { naturalWidth: width, naturalHeight: height } = image;
    const scale = side / Math.max(width, height, 1);
    const canvas = new OffscreenCanvas(Math.ceil(width * scale) || 1, Math.ceil(height * scale) || 1);
    // Drawn at once, and in this process: the graphics card belongs to the page, too.
    const context = canvas.getContext('2d', { willReadFrequently: true });
    const draw_once = () => {
      const start = performance.now();
      context?.clearRect(0, 0, canvas.width, canvas.height);
      context?.drawImage(image, 0, 0, canvas.width, canvas.height);
      context?.getImageData(0, 0, 1, 1);
      return performance.now() - start + (is_load_free ? 0 : load_time);
    };
    // On a busy computer the first time may have been chance. Without a limit, the bitmap is wanted in any case.
    let time = draw_once();
    if (quick > 0 && time > quick) time = Math.min(time, draw_once());
    const bitmap = time > quick ? await canvas.convertToBlob({ type: 'image/webp', quality: 0.9 }) : undefined;
    return { width, height, time, bitmap };
  } catch {
    return 'broken';
  }
}

async function is_quick({ source, ...request }: QuickRequest) {
  try {
    if (!is_plain_svg(source)) return false;
    const drawing = await draw(request, true);
    return drawing !== 'broken' && !drawing.bitmap;
  } catch {
    return false;
  }
}

async function answer(question: 'time' | DrawRequest | QuickRequest) {
  if (question === 'time') return Date.now();
  return 'source' in question ? is_quick(question) : draw(question);
}

/** One after the other, so that each answer is on its way before the next question takes its time. */
let turn = Promise.resolve();

addEventListener('message', ({ ports: [door] }) => {
  if (!door) return;
  door.onmessage = ({ data, ports: [port] }) => {
    turn = turn.then(async () => port?.postMessage(await answer(data)));
  };
});
