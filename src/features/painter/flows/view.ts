import { clamp } from '#app/utils/numbers.ts';
import { decodeImage } from '../document/bitmaps.ts';
import { strokeBoundsOf } from '../document/item_kinds.ts';
import { project } from '../document/paint_project.ts';
import { paper } from '../geometry/paper_scope.ts';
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
  showDrawing();
}

/** A sprite may stand at the stage's edge, where the tools would cover its drawing, or beyond. */
export function showDrawing() {
  const drawn = project.type === 'SPRITE' && strokeBoundsOf(project.mainLayer.items);
  if (drawn) bringIntoView(drawn);
}

/** What the tools, the colours and the buttons in the corners take of the view, in screen pixels. */
const COVERED = { left: 80, top: 30, right: 80, bottom: 70 };

/** Brings an area into sight between them, with its handles. What is in sight stays where it is. */
export function bringIntoView(area: paper.Rectangle) {
  const { view } = project;
  const room = view.viewSize.subtract([COVERED.left + COVERED.right, COVERED.top + COVERED.bottom]);
  const zoom = Math.min(room.width / area.width, room.height / area.height);
  if (zoom < view.zoom) setViewZoom(Math.floor((zoom / project.recommendZoom) * 100));
  const free = new paper.Rectangle(
    view.viewToProject(new paper.Point(COVERED.left, COVERED.top)),
    room.divide(view.zoom),
  );
  /** How far the view has to go, from what its sides lack of the area. */
  const way = (start: number, end: number) => clamp(0, Math.min(start, end), Math.max(start, end));
  project.setViewCenter(
    view.center.add([
      way(area.left - free.left, area.right - free.right),
      way(area.top - free.top, area.bottom - free.bottom),
    ]),
  );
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
