import { type BaseEvent, EndDragEvent, I, type Workspace } from '#plyk';

/** A block that is let go over the mascot's bubble or the curtain goes back: it would lie behind. Returns what ends that. */
export function return_covered_blocks(workspace: Workspace) {
  const listening = new AbortController();
  let pointer: PointerEvent | undefined;
  const follow = (event: PointerEvent) => {
    pointer = event;
  };
  window.addEventListener('pointermove', follow, { capture: true, signal: listening.signal });

  function end_drag(event: BaseEvent) {
    if (!pointer || !(event instanceof EndDragEvent)) return;
    const covering = document.elementFromPoint(pointer.clientX, pointer.clientY);
    if (covering?.closest('.guide-bubble, .curtain-pane')) event.cancel_move();
  }
  workspace.add_event_listener(I.BlockEventType.END_DRAG, end_drag);
  return () => {
    listening.abort();
    workspace.remove_event_listener(I.BlockEventType.END_DRAG, end_drag);
  };
}
