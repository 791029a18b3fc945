import { clamp } from '#app/utils/numbers.ts';
import { open_document } from '../open_document.ts';
import type { Point, ProjectDocument, Size } from '../project_document.ts';

/** Stage pixels from one new actor to the next: most characters of the library are this wide. */
const STEP = { x: 180, y: 200 };
const SHIFT = 20;

const is_taken = (scene_id: string, { x, y }: Point, { theatre } = open_document()) =>
  Object.values(theatre.actors).some((actor) => actor.scene === scene_id && actor.x === x && actor.y === y);

/** How far to the right and down actors that come with places of their own hide no others; negative where the stage ends. */
export function free_shift(scene_id: string, places: Point[], { theatre, size } = open_document()) {
  const present = Object.values(theatre.actors).filter(({ scene }) => scene === scene_id);
  const ways = places.flatMap((place) => present.map(({ x, y }) => [x - place.x, place.y - y].map(Math.round)));
  const taken = new Set(ways.flatMap(([right, down]) => (right === down ? right : [])));
  const find_free = (step: number) => {
    let shift = 0;
    while (taken.has(shift)) shift += step;
    return shift;
  };
  const is_on_stage = (shift: number) =>
    places.every(({ x, y }) => Math.abs(x + shift) <= size.width / 2 && Math.abs(y - shift) <= size.height / 2);
  return [SHIFT, -SHIFT].map(find_free).find(is_on_stage) ?? find_free(SHIFT);
}

const within = (value: number, most: number) => Math.round(clamp(value, -most, most));

/** The middle of the stage, and the places around it. */
function places_of_new_actors(stage: Size, room = { x: stage.width / 2, y: stage.height / 2 }) {
  return [0, -1, 1].flatMap((row) =>
    [0, 1, -1].map((column) => ({ x: within(column * STEP.x, room.x), y: within(row * STEP.y, room.y) })),
  );
}

/** Down to the right, and up to the left, as far as there is room. */
function places_between(room: Point) {
  const steps = Array.from({ length: Math.ceil(Math.max(room.x, room.y) / SHIFT) }, (_, step) => (step + 1) * SHIFT);
  return [...steps, ...steps.map((way) => -way)].map((way) => ({ x: within(way, room.x), y: within(-way, room.y) }));
}

/**
 * Where a new actor goes: to the middle of the stage, or to the next place around it, so that actors added one after
 * the other do not hide each other. One whose `size` is known is seen whole; `scale` is in percent.
 */
export function new_actor_place(
  scene_id: string,
  { width, height }: Size = { width: 0, height: 0 },
  doc = open_document(),
) {
  const stage = doc.size;
  const scale = Math.max(1, Math.floor(100 * Math.min(1, stage.width / width, stage.height / height)));
  const room = { x: (stage.width - (width * scale) / 100) / 2, y: (stage.height - (height * scale) / 100) / 2 };
  const places = [...places_of_new_actors(stage, room), ...places_between(room)];
  const free = places.find((one) => !is_taken(scene_id, one, doc)) ?? { x: 0, y: 0 };
  return { ...free, scale };
}

/** Where one goes that has just been put on another: a copy, or one from a package, stays near its own place. */
export function next_actor_place(scene_id: string, { x, y }: Point, doc: ProjectDocument): Point {
  if (places_of_new_actors(doc.size).some((one) => one.x === x && one.y === y))
    return new_actor_place(scene_id, undefined, doc);
  const shift = free_shift(scene_id, [{ x, y }], doc);
  return { x: x + shift, y: y - shift };
}
