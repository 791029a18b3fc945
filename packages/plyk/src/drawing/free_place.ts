import { type Area, contains, overlap, shifted } from './area.ts';

type Way = [dx: number, dy: number];

/** Between what lies side by side, in workspace units. */
const GAP = 16;

/** How far an area has to go in one direction until nothing is in its way. */
function slide(area: Area, taken: Area[], get_step: (obstacle: Area, area: Area) => Way): Way {
  let way: Way = [0, 0];
  const is_in_way = (one: Area) => overlap(one, shifted(area, way));
  for (let obstacle = taken.find(is_in_way); obstacle; obstacle = taken.find(is_in_way)) {
    const [dx, dy] = get_step(obstacle, shifted(area, way));
    way = [way[0] + dx, way[1] + dy];
  }
  return way;
}

/** The way to a free place in the same rows. */
export const way_to_the_right = (area: Area, taken: Area[]) =>
  slide(area, taken, ({ right }, { left }) => [right + GAP - left, 0]);

/** The way to a free place, to the right or down: where its corner is in view, or else the shorter one. */
export function way_to_free_place(area: Area, taken: Area[], view: Area): Way {
  const ways = [way_to_the_right(area, taken), slide(area, taken, ({ bottom }, { top }) => [0, bottom + GAP - top])];
  const { left, top } = area;
  const cost = ([dx, dy]: Way) => {
    const corner = shifted({ left, top, right: left, bottom: top }, [dx, dy]);
    return dx + dy + (contains(view, corner) ? 0 : 1e9);
  };
  return ways.reduce((best, way) => (cost(way) < cost(best) ? way : best));
}

/** The way to a free place beside a script, or below it where the view ends there. */
export function way_beside(area: Area, script: Area, taken: Area[], view: Area): Way {
  const { left, top, right, bottom } = area;
  const room = { ...view, right: view.right - (right - left), bottom: view.bottom - (bottom - top) };
  const beside = shifted(area, [script.right + GAP - left, 0]);
  const below = shifted(area, [script.left - left, script.bottom + GAP - top]);
  const [first = area, ...others] = [beside, below].map((start) =>
    shifted(start, way_to_free_place(start, taken, room)),
  );
  const place = [first, ...others].find((one) => contains(view, one)) ?? first;
  return [place.left - left, place.top - top];
}
