/** The tools, which of them is on, and the pointer's way to it. */
import { project } from '../document/paint_project.ts';
import { dispatch, getState, painterStore } from '../store/painter_store.ts';
import { setPaperCurrentTool, setPaperMainLayerState, type ToolName } from '../store/paper_slice.ts';
import { ClipBitmapTool } from './clip_bitmap_tool.ts';
import { grab } from './grab_tool.ts';
import { InkTool } from './ink_tool.ts';
import { MattingTool } from './matting_tool.ts';
import { SelectTool } from './select_tool.ts';
import { getSelection, selectItems } from './selection_commands.ts';
import { SightTool } from './sight_tool.ts';
import type { Finish, Gesture, Press, Tool } from './tool.ts';
import { TypeTool } from './type_tool.ts';
import { VectorCutTool } from './vector_cut_tool.ts';

const finish: Finish = (items = []) => {
  switchTool('select');
  selectItems(items.filter((item) => item.isInserted()));
};

export const tools = {
  select: new SelectTool(),
  draw: new InkTool('draw'),
  erase: new InkTool('erase'),
  type: new TypeTool(finish),
  sight: new SightTool(),
  matting: new MattingTool(finish),
  clipBitmap: new ClipBitmapTool(finish),
  vectorCut: new VectorCutTool(finish),
} satisfies Record<ToolName, Tool>;

/** These work on particular items, and end as soon as the user turns to something else. */
const ITEM_TOOLS: ToolName[] = ['matting', 'clipBitmap', 'vectorCut', 'type'];

/** Milliseconds of work before the page may answer the user again. */
const SLICE = 40;

let gesture: Gesture | undefined;
/** What a gesture has left to do after the release. */
let remainder: { steps: Iterator<unknown>; start: () => Iterator<unknown> } | undefined;
let pointer: { point: paper.Point; reach: number } | undefined;

const currentTool = (): Tool => tools[getState().paper.currentTool];

/** The history that undo and redo step through. */
export const currentHistory = () => currentTool().history ?? project.mainLayer;

export const isPointerDown = () => gesture !== undefined;

const isFinishing = () => remainder !== undefined;

/** Whether there is work that the drawing does not have yet. */
export const isAtWork = () => isPointerDown() || isFinishing() || currentHistory().canUndo();

export function switchTool(name: ToolName) {
  endGesture();
  const [previous, next]: [Tool, Tool] = [currentTool(), tools[name]];
  const items = getSelection()?.items ?? [];
  dispatch(setPaperCurrentTool(name));
  if (previous === next) return;
  previous.turnOff?.();
  next.turnOn?.(items);
  tellHistoryState();
}

/**
 * Puts all work in progress into the drawing and lets go of its items. A brush stays in the hand. Tells whether a tool
 * has ended.
 */
export function settleTools() {
  endGesture();
  const hasEnded = ITEM_TOOLS.includes(getState().paper.currentTool);
  if (hasEnded) switchTool('select');
  selectItems([]);
  return hasEnded;
}

export function pressPointer(press: Press) {
  endGesture();
  pointer = press;
  gesture = getState().paper.isGrabbing ? grab(press) : currentTool().press(press);
  project.requestRender();
}

/** Without a place, the pointer has left the canvas. */
export function movePointer(place: typeof pointer) {
  pointer = place;
  if (gesture && place) gesture.move?.(place.point);
  refresh();
}

export function releasePointer() {
  // The end of a long stroke takes its share of this time.
  const until = performance.now() + SLICE;
  const ended = gesture;
  gesture = undefined;
  ended?.end?.();
  if (ended?.finish) startFinishing(ended.finish, until);
  else refresh();
}

function startFinishing(start: () => Iterator<unknown>, until: number) {
  remainder = { steps: start(), start };
  workUntil(until);
}

/** Undoes what a gesture has not finished yet, without waiting for it. Tells whether there was anything. */
export function undoUnfinished() {
  if (gesture?.finish) releasePointer();
  if (!remainder) return false;
  const { steps, start } = remainder;
  remainder = undefined;
  steps.return?.();
  project.mainLayer.undoUnfinished(() => startFinishing(start, performance.now() + SLICE));
  tellHistoryState();
  return true;
}

function endGesture() {
  releasePointer();
  workUntil(Infinity);
}

function workUntil(until: number) {
  const work = remainder;
  if (!work) return;
  // At least one step: only what has begun cleans up when it is undone.
  do if (work.steps.next().done) remainder = undefined;
  while (remainder && performance.now() < until);

  const goOn = () => remainder === work && workUntil(performance.now() + SLICE);
  // A timer alone would often come before the frame.
  if (remainder) requestAnimationFrame(() => setTimeout(goOn));
  tellHistoryState();
}

function refresh() {
  project.requestRender();
  if (gesture) return;
  project.setMouseCursor(
    getState().paper.isGrabbing ? 'grab' : currentTool().hover(pointer?.point, pointer?.reach ?? 0),
  );
}

function tellHistoryState() {
  const history = currentHistory();
  dispatch(
    setPaperMainLayerState({
      canUndo: isFinishing() || history.canUndo(),
      canRedo: !isFinishing() && history.canRedo(),
    }),
  );
}

project.drawFloatLayer = (layer) =>
  currentTool().drawFloatLayer(layer, getState().paper.isGrabbing ? undefined : pointer?.point);
project.addEventListener('MAIN_LAYER_CHANGE', tellHistoryState);
project.addEventListener('MAIN_LAYER_UPDATE', tellHistoryState);
painterStore.subscribe(refresh);
