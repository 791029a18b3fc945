import { decodeImage } from '../document/bitmaps.ts';
import { project } from '../document/paint_project.ts';
import { dispatch, getState } from '../store/painter_store.ts';
import { setPaperViewZoom, setTavlonBackgroundVisible } from '../store/paper_slice.ts';
import { showTip } from '../store/toasts.ts';
import { blobOf } from '../svg/import_svg.ts';

export function setViewZoom(percent: number) {
  dispatch(setPaperViewZoom(percent));
  project.view.zoom = (project.recommendZoom * getState().paper.viewZoom) / 100;
  project.repaint();
}

export function resetView() {
  setViewZoom(100);
  project.autoViewCenter();
}

/** From now on 100 % is the zoom at which the stage fits the view as it is. */
export function fitView() {
  project.recommendZoom = project.fittingScale(project.recommendedViewZone);
  resetView();
}

/** Zooms out until an area around the view's centre is in sight with its handles, between the tools and the colours. */
export function bringIntoView({ width, height }: paper.Rectangle) {
  const room = project.view.viewSize.subtract([160, 100]);
  const zoom = Math.min(room.width / width, room.height / height);
  if (zoom < project.view.zoom) setViewZoom(Math.floor((zoom / project.recommendZoom) * 100));
}

/** Shows the stage behind the drawing, or takes it away. `screenshot` gives the empty text when it fails. */
export async function toggleBackgroundPreview(screenshot: () => Promise<string>) {
  const visible = !getState().paper.backgroundVisible;
  dispatch(setTavlonBackgroundVisible(visible));
  project.backgroundImage = undefined;
  project.repaint();
  if (!visible) return;
  showTip('previewBackground');
  const url = await screenshot();
  if (!url) return void dispatch(setTavlonBackgroundVisible(false));
  const image = await decodeImage(await blobOf(url));
  URL.revokeObjectURL(image.src);
  if (getState().paper.backgroundVisible) project.backgroundImage = { image, area: project.recommendedViewZone };
  project.repaint();
}
