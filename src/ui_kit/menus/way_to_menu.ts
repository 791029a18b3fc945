/** A pointer that leaves a button for a far corner of its menu passes over others, which would open theirs. */
type Place = { x: number; y: number };
type Box = Pick<DOMRect, 'left' | 'right' | 'top' | 'bottom'>;

/** Pixels that a hand may stray. */
const SLACK = 4;
/** Milliseconds without a movement after which the pointer is no longer on its way. */
const REST = 300;

/** Whether a pointer that left its button at `from` and is at `to` may still mean the menu above or below. */
export function is_on_way({ left, right, top, bottom }: Box, from: Place, to: Place): boolean {
  const edge = from.y < top ? top : bottom;
  const start = from.y - Math.sign(edge - from.y) * SLACK;
  const share = (to.y - start) / (edge - start);
  const limit = (end: number) => from.x + (end - from.x) * share;
  const is_beside = from.y >= top && from.y <= bottom;
  return !is_beside && share >= 0 && share <= 1 && to.x >= limit(left) - SLACK && to.x <= limit(right) + SLACK;
}

/** The same for a submenu, which stands beside its item: the page seen with its axes exchanged. */
export function is_on_way_beside({ left, right, top, bottom }: Box, from: Place, to: Place): boolean {
  const turned = ({ x, y }: Place) => ({ x: y, y: x });
  return is_on_way({ left: top, right: bottom, top: left, bottom: right }, turned(from), turned(to));
}

/** What opens as soon as the way ends elsewhere. */
let passed: (() => void) | undefined;
/** The pointer's way, from the element that holds the menu; and how the menus around that element close. */
let way: { holder: Element; close_outer: (() => void)[] } | undefined;

/** Opens something under the pointer: at once, unless the pointer only passes it. */
export function open_unless_passed(opener: Element, open: () => void) {
  if (!way) open();
  else passed = () => opener.matches(':hover') && open();
}

/** Watches a pointer that has left the element that holds an open menu, and tells when it does not come to the menu. */
export function follow_to_menu(
  holder: Element,
  menu: Element,
  from: Place,
  is_way: typeof is_on_way,
  on_missed: () => void,
) {
  const close_outer: (() => void)[] = [];
  // On the way to a submenu the pointer may leave the menus around it, too.
  if (way && holder.contains(way.holder))
    return void way.close_outer.push(() => holder.matches(':hover') || on_missed());
  const watching = new AbortController();
  const options = { signal: watching.signal, capture: true };
  let rest: ReturnType<typeof setTimeout> | undefined;
  way = { holder, close_outer };
  const end = () => {
    clearTimeout(rest);
    watching.abort();
    way = undefined;
    const open = passed;
    passed = undefined;
    if (holder.matches(':hover')) return;
    on_missed();
    for (const close of close_outer) close();
    open?.();
  };
  const follow = (to: Place) => {
    clearTimeout(rest);
    if (is_way(menu.getBoundingClientRect(), from, to)) rest = setTimeout(end, REST);
    else end();
  };
  document.addEventListener('pointermove', follow, options);
  document.addEventListener('pointerdown', end, options);
  follow(from);
}
