import { report_click } from '#app/reports/analytics.ts';
import { download_file } from '#app/utils/files.ts';
import { createContext, encodeCanvas } from '../document/bitmaps.ts';
import { rastersIn } from '../document/item_kinds.ts';
import { project } from '../document/paint_project.ts';
import { limitScale, onPixelsOf, renderItems } from '../document/render_items.ts';
import { MAX_VIEW_ZONE_SIZE } from '../document/selection.ts';
import { paper } from '../geometry/paper_scope.ts';
import { painter_text } from '../painter_text.ts';
import type { PainterFrameItem } from '../store/frame_slice.ts';
import { getState } from '../store/painter_store.ts';
import { settleTools } from '../tools/toolset.ts';
import type { GifRequest } from './encode_gif.ts';
import { frameView, getCurrentFrame, initializeFrame } from './frames.ts';
import { frameToSvg } from './session.ts';

/** Images are as large as the drawing is on the screen, and at least as large as on the stage, up to these sides. */
const MAX_PNG_SIDE = 8192;
const MAX_GIF_SIDE = 2048;

const drawnScale = () => Math.max(project.view.zoom, 1 / project.stageRatio);

/** At which the photographs among the items keep their pixels; a tiny one does not blow up the rest. */
function photoScale(items: paper.Item[], area: paper.Rectangle) {
  const scales = rastersIn(items).map(({ matrix }) => 1 / Math.hypot(matrix.a, matrix.b));
  return limitScale(Math.max(0, ...scales), area, MAX_VIEW_ZONE_SIZE);
}

/**
 * At which a sprite's largest bitmap keeps its pixels. One that is not whole pixels wide and high is drawn anew, and its
 * last ones would be half transparent. A scene's place is given.
 */
function sharpArea(items: paper.Item[], area: paper.Rectangle, scale: number) {
  const isWhole = (length: number) => Math.abs(length * scale - Math.round(length * scale)) < 0.01;
  const bounds = rastersIn(items).map((bitmap) => bitmap.bounds);
  const whole = bounds.filter(({ width, height }) => isWhole(width) && isWhole(height));
  const [largest] = whole.sort((one, other) => other.area - one.area);
  return largest && project.type === 'SPRITE' ? onPixelsOf(largest, area, 1 / scale) : area;
}

async function frameToPng(frame: PainterFrameItem) {
  await initializeFrame(frame);
  const { items, area = new paper.Rectangle(0, 0, 72, 72), background } = frameView(frame.layer);
  const scale = limitScale(Math.max(drawnScale(), photoScale(items, area)), area, MAX_PNG_SIDE);
  return encodeCanvas(renderItems(items, sharpArea(items, area, scale), scale, background));
}

/** All frames get the same area, so that they keep their places against each other. */
async function framesToGif(frames: PainterFrameItem[], delay: number) {
  await Promise.all(frames.map(initializeFrame));
  const views = frames.map(({ layer }) => frameView(layer));
  const areas = views.flatMap(({ area }) => area ?? []);
  const drawn = areas.length ? areas.reduce((all, area) => all.unite(area)) : project.recommendedViewZone;
  const scale = limitScale(drawnScale(), drawn, MAX_GIF_SIDE);
  const allItems = views.flatMap(({ items }) => items);
  const common = sharpArea(allItems, drawn, scale);
  const request: GifRequest = { frames: [], width: 0, height: 0, delay };
  for (const { items, background } of views) {
    const canvas = renderItems(items, common, scale, background);
    const { width, height } = Object.assign(request, { width: canvas.width, height: canvas.height });
    const context = createContext(width, height, { willReadFrequently: true });
    context.drawImage(canvas, 0, 0);
    request.frames.push(context.getImageData(0, 0, width, height).data);
  }
  const worker = new Worker(new URL('./gif_worker.ts', import.meta.url), { type: 'module' });
  return new Promise<Blob>((resolve, reject) => {
    worker.onmessage = ({ data }) => resolve(new Blob([data], { type: 'image/gif' }));
    worker.onerror = ({ message }) => reject(new Error(message));
    worker.postMessage(
      request,
      request.frames.map(({ buffer }) => buffer),
    );
  }).finally(() => worker.terminate());
}

/** Saves the current frame, or all frames as an animation, in the chosen format. */
export async function downloadImage(entityName: string) {
  settleTools();
  const { list, currentIndex, intvl } = getState().frame;
  const { exportType } = getState().paper;
  const frame = getCurrentFrame();
  if (!frame) return;
  const ending = exportType.toLowerCase();
  report_click(`画板-${ending}导出`);
  const name = entityName || painter_text('painter/export/new_role');
  if (exportType === 'GIF') return download_file(`${name}.${ending}`, await framesToGif(list, intvl));
  const file = exportType === 'PNG' ? await frameToPng(frame) : (await frameToSvg(frame)).file;
  download_file(`${name}-${painter_text('painter/export/style_frame')}${currentIndex + 1}.${ending}`, file);
}
