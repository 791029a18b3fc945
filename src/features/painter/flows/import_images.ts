import { report_click } from '#app/reports/analytics.ts';
import { fetch_image_data_url } from '#assets/resources/image_url_fetcher.ts';
import { strokeBoundsOf } from '../document/item_kinds.ts';
import { project } from '../document/paint_project.ts';
import { limitScale, renderItems } from '../document/render_items.ts';
import type { paper } from '../geometry/paper_scope.ts';
import type { MaterialData } from '../painter_state.ts';
import { painter_text } from '../painter_text.ts';
import { insertFramesBehind } from '../store/frame_slice.ts';
import { hideLoading, showLoading } from '../store/notice_slice.ts';
import { dispatch } from '../store/painter_store.ts';
import { showToast } from '../store/toasts.ts';
import { blobOf, type Image } from '../svg/import_svg.ts';
import { addItems } from '../tools/selection_commands.ts';
import { switchTool } from '../tools/toolset.ts';
import { createBlankFrame, updateThumb } from './frames.ts';
import { placeImage, readImage } from './images.ts';
import { bringIntoView } from './view.ts';

export const IMPORT_TYPES = ['image/png', 'image/jpeg', 'image/jpg', 'image/svg+xml'];
const SAMPLE_SIZE = 64;
/**
 * A photograph covers an empty background that it reaches when it is enlarged so many times. Strips and small ones do not,
 * and what is drawn there is covered only by one that is large enough.
 */
const MOST_ENLARGED = 3;

/** Without a transparent part, as photographs are. */
function isOpaque({ items, area }: Image) {
  const canvas = renderItems(items, area, limitScale(1, area, SAMPLE_SIZE));
  const { data = [] } = canvas.getContext('2d')?.getImageData(0, 0, canvas.width, canvas.height) ?? {};
  return data.every((value, at) => at % 4 < 3 || value > 250);
}

/**
 * An image comes in as large as it would be on the stage, a bitmap no larger than that. In an empty frame its page lies
 * where a costume's does that is added without the painter, so that the steps of a movement lie on each other. What is
 * added to a drawing comes to the middle of the view. Only a photograph covers the background that it is put on.
 */
function placeImported(image: Image, isAlone: boolean) {
  const { recommendedViewZone: stage, stageRatio, type, view, costumeCenter } = project;
  const { width, height } = image.area;
  const ratios = [stage.width / width, stage.height / height];
  const covering = Math.max(...ratios);
  const covers = type === 'SCENE' && covering <= (isAlone ? MOST_ENLARGED : 1) * stageRatio && isOpaque(image);
  if (covers) return placeImage(image, stage.center, covering);
  const scale = image.isBitmap ? Math.min(stageRatio, ...ratios) : stageRatio;
  if (isAlone) return placeImage(image, costumeCenter, scale);
  return placeImage({ ...image, area: strokeBoundsOf(image.items) ?? image.area }, view.center, scale);
}

function addItemsInView(items: paper.Item[]) {
  addItems(items);
  const bounds = strokeBoundsOf(items);
  if (bounds) bringIntoView(bounds);
}

function addImages(images: Image[]) {
  const isAlone = project.mainLayer.isEmptyLayer();
  addItemsInView(images.flatMap((image) => placeImported(image, isAlone)));
}

/** Holds the user off until `load` has ended, and says so when it has failed. */
async function whileLoading(text: string, load: () => Promise<void>) {
  switchTool('select');
  const toast = painter_text('painter/loading/error/not_loaded_yet');
  dispatch(showLoading({ content: painter_text(text), toast, delay: 300 }));
  try {
    await load();
  } catch (error) {
    console.warn('An image cannot be imported', error);
    showToast(painter_text('painter/upload_image/fail'));
  } finally {
    dispatch(hideLoading());
  }
}

export const importImageFile = (file: File) =>
  whileLoading('painter/loading/image', async () => addImages([await readImage(file, 'import')]));

export function importDroppedFiles([file, ...others]: File[]) {
  if (!file) return;
  if (!IMPORT_TYPES.includes(file.type)) return void showToast(painter_text('painter/loading/error/not_support'));
  if (others.length) showToast(painter_text('painter/loading/error/only_accept_one_file'));
  report_click('画板-拖拽导入');
  importImageFile(file);
}

/** Images from the library go into the current frame, or each into a frame of its own. */
export const importMaterialData = ({ urls, frame_type }: MaterialData) =>
  whileLoading('painter/loading/material', async () => {
    const read = async (url: string) => {
      const dataURL = await fetch_image_data_url(url);
      if (!dataURL) throw new Error(`There is no image at ${url}`);
      return readImage(await blobOf(dataURL), 'import');
    };
    const images = await Promise.all(urls.map(read));
    await project.mainLayer.whenReady();
    if (frame_type === 'single') return addImages(images);
    const drawings = images.map((image) => placeImported(image, true));
    if (project.mainLayer.isEmptyLayer()) addItemsInView(drawings.shift() ?? []);
    const frames = drawings.map((items) => {
      const frame = createBlankFrame();
      frame.layer.fill(items);
      updateThumb(frame);
      return frame;
    });
    dispatch(insertFramesBehind(frames));
  });
