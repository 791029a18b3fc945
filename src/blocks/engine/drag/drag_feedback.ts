/** What the editor shows while something is dragged: the bin over the toolbox, and an image outside the block area. */
import { report_click } from '#app/reports/analytics.ts';
import { open_trashcan, show_trashcan } from '#blocks/toolbox/toolbox_column.ts';
import { type BaseEvent, DragAreaChangeEvent, I, StartDragEvent, type WorkspaceSvg } from '#plyk';
import { DeleteIcon, type DraggedElement } from './delete_icon.ts';
import { DragGhost } from './drag_ghost.ts';

/**
 * Shared by all workspaces, as are the two flags below; END_DRAG has to leave them ready for the
 * next drag.
 */
const delete_icon = new DeleteIcon();
const drag_ghost = new DragGhost();

/**
 * Set at the start of a drag and read on area changes: a block fresh from the flyout doesn't bring
 * up the trashcan by itself.
 */
let from_flyout = false;
let over_delete_area = false;

/**
 * Keeps the flag and the class on the drag surface in step, so change them only through here.
 */
const show_over_delete_area = (workspace: WorkspaceSvg, on: boolean) => {
  over_delete_area = on;
  workspace.drag_surface.group.classList.toggle('tavlonOverDeleteArea', on);
};

/** Each new workspace needs it. */
export function show_drag_feedback(workspace: WorkspaceSvg) {
  const { START_DRAG, END_DRAG, DRAG_AREA_CHANGE } = I.BlockEventType;
  // Looked up again for each event, and null when the workspace doesn't know the id.
  const element_of = (event: BaseEvent) =>
    workspace.get_element_from_db(event.get_block_id() ?? '') as DraggedElement | null;

  workspace.add_event_listener(START_DRAG, (event) => {
    if (!(event instanceof StartDragEvent)) return;
    from_flyout = event._is_from_flyout;
    if (!from_flyout && is_deletable(element_of(event))) show_trashcan(true);
  });
  workspace.add_event_listener(END_DRAG, () => {
    // Must come before the reset on the next line, which clears the flag it reads.
    if (over_delete_area) report_click('积木-拖动删除积木');
    show_over_delete_area(workspace, false);
    // Both calls are made for every drag, even if no ghost or bin was shown; drop() returns early
    // when there is no ghost.
    drag_ghost.drop();
    delete_icon.dispose();
    open_trashcan(false);
    show_trashcan(false);
  });
  workspace.add_event_listener(DRAG_AREA_CHANGE, (event) => {
    const element = element_of(event);
    if (!element || !(event instanceof DragAreaChangeEvent)) return;
    const { area, is_in } = event;
    // Notes are dragged where they lie, and can't be seen beyond the workspace.
    const visible_area = element.uses_drag_surface ? I.DragArea.INJECTION_DIV : I.DragArea.WORKSPACE;
    // Leaving the area where the real element can be seen starts the ghost, and coming back ends
    // it.
    if (area === visible_area) {
      if (is_in) drag_ghost.terminate();
      else drag_ghost.active(element);
    }
    // Outside the editor the trashcan goes away, and it returns with a deletable element.
    if (area === I.DragArea.INJECTION_DIV && !from_flyout) show_trashcan(is_in && is_deletable(element));
    if (area === I.DragArea.DELETE_AREA && is_deletable(element)) {
      show_over_delete_area(workspace, is_in);
      open_trashcan(is_in);
      show_bin(element, is_in);
    }
  });
}

/**
 * An element without an is_deletable method counts as deletable; a missing element doesn't.
 */
const is_deletable = (element: DraggedElement | null) =>
  element !== null && (!('is_deletable' in element) || element.is_deletable());

/**
 * The bin goes where the element can be seen: on the drag surface, or, for one dragged in the
 * workspace itself, on the ghost. The ghost ignores the request unless it is active.
 */
function show_bin(element: DraggedElement, on: boolean) {
  if (element.uses_drag_surface) {
    if (on) delete_icon.create(element, element.workspace.drag_surface.group);
    else delete_icon.dispose();
  } else if (on) drag_ghost.add_delete_icon();
  else drag_ghost.remove_delete_icon();
}
