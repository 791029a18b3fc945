import { isCustomGroup } from '../document/item_kinds.ts';
import { project } from '../document/paint_project.ts';
import { fitView, setViewZoom } from '../flows/view.ts';
import { paper } from '../geometry/paper_scope.ts';
import { getState } from '../store/painter_store.ts';
import { moveViewPosition } from '../tools/grab_tool.ts';
import { getSelection, selectItems } from '../tools/selection_commands.ts';
import { movePointer, pressPointer, releasePointer, switchTool, tools } from '../tools/toolset.ts';

/** Milliseconds. */
const WHEEL_INTERVAL = 20;
const RESIZE_DELAY = 100;

export function pointOf(surface: Element, { clientX, clientY }: { clientX: number; clientY: number }) {
  const { left, top } = surface.getBoundingClientRect();
  return project.view.viewToProject(new paper.Point(clientX - left, clientY - top));
}

/** Mouse, pen and finger on the canvas, its size, and the clicks elsewhere that end a tool. */
export function listenToCanvas(surface: HTMLElement, signal: AbortSignal) {
  const on = <Name extends keyof HTMLElementEventMap>(name: Name, listen: (event: HTMLElementEventMap[Name]) => void) =>
    surface.addEventListener(name, (event) => event.target !== tools.type.element && listen(event), { signal });
  const placeOf = (event: PointerEvent) => ({
    point: pointOf(surface, event),
    reach: (event.pointerType === 'touch' ? 18 : 8) / project.view.zoom,
  });
  /** A second finger, or the palm beside a pen, does not draw. */
  let heldPointer: number | undefined;

  on('pointerdown', (event) => {
    if (heldPointer !== undefined || event.button === 1) return;
    heldPointer = event.pointerId;
    surface.setPointerCapture(heldPointer);
    if (document.activeElement !== tools.type.element) surface.focus({ preventScroll: true });
    const { shiftKey, altKey } = event;
    pressPointer({ ...placeOf(event), isRightButton: event.button === 2, shiftKey, altKey });
  });
  // The mouse event that follows a tap would take the focus from a text that the tap has opened.
  on('mousedown', (event) => event.preventDefault());
  on('pointermove', (event) => {
    if (heldPointer === undefined) return movePointer(placeOf(event));
    if (heldPointer !== event.pointerId) return;
    const isInking = project.redrawInk !== undefined;
    const steps = (isInking && event.getCoalescedEvents?.()) || [];
    for (const step of steps.length ? steps : [event]) movePointer(placeOf(step));
  });
  for (const name of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    on(name, ({ pointerId }) => {
      if (pointerId !== heldPointer) return;
      heldPointer = undefined;
      releasePointer();
    });
  }
  surface.addEventListener('pointerleave', () => heldPointer === undefined && movePointer(undefined), { signal });
  on('dblclick', (event) => event.shiftKey || enterItemAt(pointOf(surface, event)));

  let lastWheel = 0;
  const onWheel = (event: WheelEvent) => {
    event.preventDefault();
    const { deltaX, deltaY, timeStamp } = event;
    if (event.ctrlKey || event.metaKey) moveViewPosition(new paper.Point(-deltaX, -deltaY).divide(project.view.zoom));
    else if (deltaY && timeStamp - lastWheel >= WHEEL_INTERVAL) {
      lastWheel = timeStamp;
      setViewZoom(getState().paper.viewZoom - 10 * Math.sign(deltaY));
    }
  };
  surface.addEventListener('wheel', onWheel, { signal, passive: false });

  // In the capture phase: the clicked control must find the tool's work in the drawing.
  document.addEventListener('click', ({ target }) => endToolOnClick(target as Element), { signal, capture: true });

  const followSize = () => project.setViewSize({ width: surface.clientWidth || 1, height: surface.clientHeight || 1 });
  const observer = new ResizeObserver(followSize);
  followSize();
  observer.observe(surface);
  let resizeTimer: ReturnType<typeof setTimeout> | undefined;
  const fitSoon = () => {
    clearTimeout(resizeTimer);
    resizeTimer = setTimeout(fitView, RESIZE_DELAY);
  };
  window.addEventListener('resize', fitSoon, { signal });
  signal.addEventListener('abort', () => observer.disconnect());
}

function endToolOnClick(target: Element) {
  const { currentTool } = getState().paper;
  const isItemTool = currentTool === 'matting' || currentTool === 'clipBitmap' || currentTool === 'vectorCut';
  // Undo is about the tool's own work, and zooming helps to aim.
  if (isItemTool && !target.closest('#rootCanvas, .painter-corner, #mattingThreshold')) switchTool('select');
}

/** A double click goes one level into a group, or into a text, and picks one of several selected items. */
function enterItemAt(point: paper.Point) {
  const { currentTool, isGrabbing } = getState().paper;
  if (currentTool !== 'select' || isGrabbing) return;
  const subject = getSelection()?.subject;
  const member = subject && isCustomGroup(subject) && project.itemAt(point, subject);
  if (member) return selectItems([member]);
  const leaf = project.leafAt(point);
  if (leaf instanceof paper.PointText) {
    switchTool('type');
    return tools.type.edit(leaf);
  }
  const item = project.itemAt(point);
  if (item && !subject) selectItems([item]);
}
