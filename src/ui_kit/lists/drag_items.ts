import './drag_items.css';
import { app_store } from '#app/store/app_store.ts';
import { hide_context_menu } from '#ui_kit/menus/context_menu_state.ts';

/** Pixels from the page's top left. */
type Point = { x: number; y: number };

/** How long (ms) an item is pressed before it is picked up. A finger that is to scroll needs that long to set out. */
const HOLD_TIME = 300;
/** A finger that moves further than this (px) before then scrolls the list. One that moves less drags nothing. */
const STEADY = 8;
/** Near its ends (px) the list scrolls below a dragged item, by that much a frame. */
const SCROLL_EDGE = 20;
const SCROLL_STEP = 5;
/** An item that is let go this near to its list (px) is still meant for it. */
const SLIP = 30;

export type ItemDrag = {
  /** Selector of what can be picked up in the list. */
  item: string;
  /** Selector of what is in an item and has a press of its own. */
  except?: string;
  /** Ms that a mouse presses an item before it is picked up, when that is not as long as a finger. */
  mouse_hold_time?: number;
  on_start: (item: HTMLElement) => void;
  /** How high the pointer is. Undefined while it is outside of the list, where an item goes back to its place. */
  on_move: (y: number | undefined) => void;
  /** Not dropped outside, when Escape was pressed, or when it was only a slow click. */
  on_end: (is_dropped: boolean) => void;
};

/** Lets the items of a list be picked up by a longer press, and follow the pointer until it is let go. */
export function make_items_draggable(list: HTMLElement, drag: ItemDrag) {
  let stop: ((is_dropped: boolean) => void) | undefined;
  let carried: { frame: number; release: () => void } | undefined;

  const press = (event: PointerEvent) => {
    const target = event.target as Element;
    const item = target.closest<HTMLElement>(drag.item);
    if (stop || event.button !== 0 || !item || (drag.except && target.closest(drag.except))) return;
    let pointer: Point = { x: event.clientX, y: event.clientY };
    const start = pointer;

    const has_moved = () => Math.hypot(pointer.x - start.x, pointer.y - start.y) > STEADY;

    const is_over_list = () => {
      const { left, right, top } = list.getBoundingClientRect();
      // Whoever lets go in the empty part of the panel, below a few items, means the end of the list.
      const { bottom } = (list.parentElement ?? list).getBoundingClientRect();
      const { x, y } = pointer;
      return x > left - SLIP && x < right + SLIP && y > top - SLIP && y < bottom + SLIP;
    };
    const report_move = () => drag.on_move(is_over_list() ? pointer.y : undefined);

    const pick_up = () => {
      const copy = lift(item, start);
      const follow = () => {
        copy.style.translate = `${pointer.x - start.x}px ${pointer.y - start.y}px`;
        scroll_below(list, pointer);
        report_move();
        if (carried) carried.frame = requestAnimationFrame(follow);
      };
      drag.on_start(item);
      carried = {
        frame: requestAnimationFrame(follow),
        release: () => {
          copy.remove();
          item.classList.remove('picked-up');
        },
      };
    };
    const timer = setTimeout(pick_up, event.pointerType === 'touch' ? HOLD_TIME : (drag.mouse_hold_time ?? HOLD_TIME));

    const listening = new AbortController();
    const options = { signal: listening.signal, capture: true };
    stop = (is_let_go) => {
      const is_moved = is_let_go && has_moved();
      clearTimeout(timer);
      listening.abort();
      stop = undefined;
      if (!carried) return;
      cancelAnimationFrame(carried.frame);
      carried.release();
      carried = undefined;
      if (is_moved) {
        ignore_next_click();
        // The pointer may have moved since the last frame.
        report_move();
      }
      drag.on_end(is_moved && is_over_list());
    };
    const move = ({ clientX, clientY, pointerType, buttons }: PointerEvent) => {
      // It was let go where the page does not hear of it.
      if (!buttons) return stop?.(false);
      pointer = { x: clientX, y: clientY };
      if (pointerType !== 'touch' || !has_moved()) return;
      if (!carried) stop?.(false);
      // It has rested long enough to open the item's menu, too.
      else if (app_store.get_state().context_menu_state.is_show) app_store.dispatch(hide_context_menu());
    };
    window.addEventListener('pointermove', move, options);
    window.addEventListener('pointerup', () => stop?.(true), options);
    window.addEventListener('pointercancel', () => stop?.(false), options);
    const cancel_by_key = (key: KeyboardEvent) => {
      if (!carried || key.key !== 'Escape') return;
      key.stopPropagation();
      stop?.(false);
    };
    window.addEventListener('keydown', cancel_by_key, options);
  };

  // Chromium lets only those keep the list still who listened before the finger came.
  const keep_still = (touch: TouchEvent) => carried && touch.preventDefault();
  list.addEventListener('touchmove', keep_still, { passive: false });
  list.addEventListener('pointerdown', press);
  return () => {
    list.removeEventListener('touchmove', keep_still);
    list.removeEventListener('pointerdown', press);
    stop?.(false);
  };
}

/** A copy of the item that lies over the page. The item itself keeps its place, pale. */
function lift(item: HTMLElement, from: Point) {
  const { left, top, width, height } = item.getBoundingClientRect();
  const copy = item.cloneNode(true) as HTMLElement;
  for (const element of [copy, ...copy.querySelectorAll('[id]')]) element.removeAttribute('id');
  copy.classList.add('carried-item');
  // Whatever place the item's own style gives it.
  copy.style.position = 'fixed';
  const style = { left, top, width, height };
  for (const [name, size] of Object.entries(style)) copy.style.setProperty(name, `${size}px`);
  copy.style.transformOrigin = `${from.x - left}px ${from.y - top}px`;
  document.body.append(copy);
  item.classList.add('picked-up');
  getSelection()?.removeAllRanges();
  return copy;
}

function scroll_below(list: HTMLElement, { y }: Point) {
  const { top, bottom } = list.getBoundingClientRect();
  if (y < top + SCROLL_EDGE) list.scrollTop -= SCROLL_STEP;
  else if (y > bottom - SCROLL_EDGE) list.scrollTop += SCROLL_STEP;
}

/** Letting an item go is no click on it. */
function ignore_next_click() {
  const ignore = (event: Event) => event.stopPropagation();
  window.addEventListener('click', ignore, { capture: true, once: true });
  setTimeout(() => window.removeEventListener('click', ignore, true));
}
