import { report_click } from '#app/reports/analytics.ts';
import { end_of } from '#features/midi/piece.ts';
import { is_second_press } from '#ui_kit/double_click.ts';
import type { GridView } from './grid_view.ts';
import { show_note_menu } from './note_menu.ts';

/**
 * Hands the pointer and the keys to the grid's tool, until `signal` ends. Input first goes to `interrupt`, which
 * stops the music or closes a popup; if it did, the input does nothing else.
 */
export function listen_to_grid(view: GridView, interrupt: () => boolean, signal: AbortSignal) {
  const { tool, canvas, scroller } = view;
  let held: 'tool' | 'pan' | undefined;
  let is_space_down = false;

  function on<Type extends keyof HTMLElementEventMap>(
    target: HTMLElement | Window,
    type: Type,
    listener: (event: HTMLElementEventMap[Type]) => void,
  ) {
    const listen = (event: Event) => {
      listener(event as HTMLElementEventMap[Type]);
      canvas.style.cursor = held === 'pan' ? 'grabbing' : is_space_down ? 'grab' : '';
      view.redraw();
    };
    target.addEventListener(type, listen, { signal });
  }
  function let_go() {
    held = undefined;
    view.end_drag();
  }
  function cancel() {
    let_go();
    tool.cancel();
  }
  function release(pointer: typeof last) {
    // A double click does not delete the note that it has drawn.
    if (tool.is_click && is_second_press()) tool.cancel();
    else if (held === 'tool') {
      const { offset, placed = [] } = tool.draft ?? {};
      tool.release(view.point_of(pointer));
      if (offset) view.show_column(end_of(placed));
    }
    let_go();
  }

  let last = { clientX: 0, clientY: 0 };
  on(canvas, 'pointerdown', (event) => {
    if (held === 'tool' && !event.isPrimary) {
      // Two fingers scroll. What the first has begun is dropped.
      cancel();
      held = 'pan';
    }
    if (!event.isPrimary || event.button !== 0 || interrupt()) return;
    canvas.setPointerCapture(event.pointerId);
    held = is_space_down ? 'pan' : 'tool';
    last = event;
    if (held === 'tool') tool.press(view.point_of(event));
  });
  on(canvas, 'pointermove', (event) => {
    if (!event.isPrimary) return;
    // The button was let go in another window.
    if (event.buttons === 0 && held) release(last);
    view.hover = held || is_space_down ? undefined : event;
    if (held === 'pan') scroller.scrollBy(last.clientX - event.clientX, last.clientY - event.clientY);
    else if (held) view.drag(event, (point) => tool.move(point));
    else tool.move(view.point_of(event));
    last = event;
  });
  on(canvas, 'pointerup', (event) => event.isPrimary && release(event));
  on(canvas, 'pointercancel', cancel);
  on(canvas, 'pointerleave', () => {
    view.hover = undefined;
  });
  on(canvas, 'contextmenu', (event) => {
    event.preventDefault();
    const was_drafting = tool.draft !== undefined;
    cancel();
    if (!was_drafting && !interrupt()) show_note_menu(view, event);
  });
  on(scroller, 'wheel', (event) => view.is_playing && interrupt() && event.preventDefault());

  // A press on the header or the panel releases the selection.
  const painter = canvas.closest<HTMLElement>('[role=dialog]') ?? scroller;
  on(painter, 'pointerdown', ({ target }) => scroller.contains(target as Node) || tool.deselect());

  function paste() {
    const { x, y, width, height } = view.bounds;
    tool.paste(view.hover ? view.point_of(view.hover) : { x: x + width / 2, y: y + height / 2 });
  }
  function undo() {
    report_click('midi音乐-撤销');
    tool.undo();
  }
  const keys: Record<string, () => void> = {
    'mod+c': () => tool.copy(),
    'mod+v': paste,
    'mod+z': undo,
    'mod+y': () => tool.redo(),
    'mod+shift+z': () => tool.redo(),
    backspace: () => tool.delete(),
    delete: () => tool.delete(),
    escape: () => tool.deselect(),
  };
  on(window, 'keydown', (event) => {
    const focused = document.activeElement;
    // The keys of a text field, a menu or a dialog above the painter are theirs.
    if (focused?.matches('input') || !painter.contains(focused)) return;
    const modifiers = event.ctrlKey || event.metaKey ? `mod+${event.shiftKey ? 'shift+' : ''}` : '';
    const command = keys[`${modifiers}${event.key.toLowerCase()}`];
    // Away from the grid the space bar presses the button that has the focus.
    const is_pan = event.key === ' ' && canvas.matches(':hover');
    // Any key stops the music.
    if (!command && !is_pan && !view.is_playing) return;
    event.preventDefault();
    if (interrupt()) return;
    if (is_pan) is_space_down = true;
    else if (!held || event.key === 'Escape') command?.();
  });
  on(window, 'keyup', (event) => {
    if (event.key === ' ') is_space_down = false;
  });
  on(window, 'blur', () => {
    is_space_down = false;
  });
}
