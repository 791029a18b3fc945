import { v4 as newFrameId } from 'uuid';
import { default_screen_style_image } from '#assets/resources/default_resource_images.ts';
import { strokeBoundsOf } from '../document/item_kinds.ts';
import { project } from '../document/paint_project.ts';
import { limitScale, renderItems } from '../document/render_items.ts';
import { WorkLayer } from '../document/work_layer.ts';
import type { PainterStyle } from '../painter_data.ts';
import {
  deleteFrame,
  insertFrame,
  type PainterFrameItem,
  setCurrentFrameIndex,
  setFrameIsPlaying,
  setFrameThumb,
} from '../store/frame_slice.ts';
import { dispatch, getState, painterStore } from '../store/painter_store.ts';
import { isPointerDown, settleTools } from '../tools/toolset.ts';
import { placeImage, readStyle } from './images.ts';

const THUMB_SIZE = 90;
/** A burst of changes makes one thumbnail. */
const THUMB_DELAY = 100;

export const createBlankFrame = (): PainterFrameItem => ({ id: newFrameId(), layer: new WorkLayer(), thumb: '' });

export function getCurrentFrame() {
  const { list, currentIndex } = getState().frame;
  return list[currentIndex];
}

/** Resolves when the frame's layer holds all it should. Images are decoded only when this is first asked. */
export function initializeFrame({ layer, source }: PainterFrameItem) {
  if (source) layer.afterInitialization ??= loadSource(layer, source);
  return layer.whenReady();
}

async function loadSource(layer: WorkLayer, { url, position, adaptive }: PainterStyle) {
  // The white of a new scene is the paper, not a picture that could be moved on it.
  if (project.type === 'SCENE' && url === default_screen_style_image) return;
  try {
    const image = await readStyle(url);
    const { recommendedViewZone: stage, stageRatio } = project;
    const scale = adaptive ? Math.max(stage.width / image.area.width, stage.height / image.area.height) : stageRatio;
    // On the stage a covering image's offset grows with it.
    const center = project.fromStage(position).multiply(scale / stageRatio);
    if (adaptive && center.length < 0.5) layer.coverSize = image.area.size.multiply(scale);
    layer.fill(placeImage(image, center, scale), image.backgroundColor);
    if (project.mainLayer === layer) project.announce('MAIN_LAYER_CHANGE');
  } catch (error) {
    // The frame stays empty; unless it is drawn on, its style is left as it is.
    console.warn('A style cannot be read', error);
  }
}

/** Changes the frame list, and shows the frame that is current afterwards. */
export function changeFrames(action: Parameters<typeof dispatch>[0]) {
  settleTools();
  dispatch(action);
  const frame = getCurrentFrame();
  if (!frame) return;
  project.setMainLayer(frame.layer);
  initializeFrame(frame);
}

export const setCurrentFrame = (index: number) => changeFrames(setCurrentFrameIndex(index));

export const removeFrame = (index: number) => changeFrames(deleteFrame(index));

export const createFrame = () =>
  changeFrames(insertFrame({ frame: createBlankFrame(), index: getState().frame.currentIndex + 1 }));

export async function copyFrame(index: number) {
  settleTools();
  const original = getState().frame.list[index];
  if (!original) return;
  const frame = { ...createBlankFrame(), thumb: original.thumb };
  if (original.layer.hasEdited || !original.source) {
    await original.layer.whenReady();
    frame.layer.copyFrom(original.layer);
    updateThumb(frame);
  } else frame.source = { ...original.source, id: frame.id };
  changeFrames(insertFrame({ frame, index: index + 1 }));
}

/** What a frame shows: the stage for a scene, the drawing for a sprite. An empty sprite frame has no area. */
export function frameView({ items, backgroundColor }: WorkLayer) {
  const isScene = project.type === 'SCENE';
  return {
    items,
    area: isScene ? project.recommendedViewZone : strokeBoundsOf(items),
    background: isScene ? backgroundColor : undefined,
  };
}

const thumbTimers = new Map<string, ReturnType<typeof setTimeout>>();

export function updateThumb(frame: PainterFrameItem) {
  const { id, layer } = frame;
  const draw = async () => {
    // It would make the line under the pen stumble.
    if (isPointerDown()) return updateThumb(frame);
    thumbTimers.delete(id);
    await layer.afterInitialization;
    const { items, area, background } = frameView(layer);
    const scale = area && limitScale(2 * devicePixelRatio, area, THUMB_SIZE * devicePixelRatio);
    dispatch(setFrameThumb({ id, thumb: scale ? renderItems(items, area, scale, background).toDataURL() : '' }));
  };
  clearTimeout(thumbTimers.get(id));
  thumbTimers.set(id, setTimeout(draw, THUMB_DELAY));
}

let playTimer: ReturnType<typeof setTimeout> | undefined;

export async function startPlayingFrames() {
  settleTools();
  dispatch(setFrameIsPlaying(true));
  await Promise.all(getState().frame.list.map(initializeFrame));
  const step = () => {
    const { isPlaying, currentIndex, list, intvl } = getState().frame;
    if (!isPlaying) return;
    setCurrentFrame((currentIndex + 1) % list.length);
    playTimer = setTimeout(step, intvl);
  };
  clearTimeout(playTimer);
  step();
}

export function stopPlayingFrames() {
  clearTimeout(playTimer);
  dispatch(setFrameIsPlaying(false));
}

let snapshotLayer: WorkLayer | undefined;

/** Keeps the frame before the current one under the drawing, while the user wants it. */
async function followPrevSnapshot() {
  const { list, currentIndex, hasPrevSnapshot, isPlaying } = getState().frame;
  const previous = hasPrevSnapshot && !isPlaying ? list[currentIndex - 1] : undefined;
  if (previous?.layer === snapshotLayer) return;
  snapshotLayer = previous?.layer;
  project.prevSnapshot = undefined;
  project.repaint();
  if (!previous) return;
  await initializeFrame(previous);
  const { items } = previous.layer;
  const area = strokeBoundsOf(items);
  if (!area || previous.layer !== snapshotLayer) return;
  project.prevSnapshot = { area, image: renderItems(items, area, limitScale(2 * devicePixelRatio, area, 2048)) };
  project.repaint();
}

painterStore.subscribe(followPrevSnapshot);
project.addEventListener('MAIN_LAYER_UPDATE', () => {
  const frame = getCurrentFrame();
  if (frame?.layer.hasEdited) updateThumb(frame);
});
