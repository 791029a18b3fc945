import { open_document } from '../open_document.ts';
import type { Point } from '../project_document.ts';

/** Stage pixels from one new actor to the next: most characters of the library are this wide. */
const STEP = { x: 180, y: 200 };
const LAP_SHIFT = 20;

/** The middle of the stage, or the next place around it, so that actors added one after the other do not hide each other. */
export function free_place(scene_id: string): Point {
  const { actors } = open_document().theatre;
  const taken = new Set(Object.values(actors).flatMap(({ scene, x, y }) => (scene === scene_id ? `${x} ${y}` : [])));
  for (let lap = 0; ; lap++) {
    for (const row of [0, -1, 1]) {
      for (const column of [0, 1, -1]) {
        const place = { x: column * STEP.x + lap * LAP_SHIFT, y: row * STEP.y - lap * LAP_SHIFT };
        if (!taken.has(`${place.x} ${place.y}`)) return place;
      }
    }
  }
}

/** Where an actor that comes with a place of its own lies exactly on no other. */
export function shifted_place(scene_id: string, { x, y }: Point): Point {
  const actors = Object.values(open_document().theatre.actors);
  const is_taken = actors.some((actor) => actor.scene === scene_id && actor.x === x && actor.y === y);
  return is_taken ? shifted_place(scene_id, { x: x + LAP_SHIFT, y: y - LAP_SHIFT }) : { x, y };
}
