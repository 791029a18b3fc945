import { open_document } from '../open_document.ts';
import type { Point } from '../project_document.ts';

/** Stage pixels by which a copy shows beside what it lies on. */
const SHIFT = 20;

/** Where an actor that comes with a place of its own lies exactly on no other. */
export function shifted_place(scene_id: string, { x, y }: Point): Point {
  const actors = Object.values(open_document().theatre.actors);
  const is_taken = actors.some((actor) => actor.scene === scene_id && actor.x === x && actor.y === y);
  return is_taken ? shifted_place(scene_id, { x: x + SHIFT, y: y - SHIFT }) : { x, y };
}
