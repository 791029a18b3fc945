import type { JSONOpList } from 'ot-json1';
import type { ProjectDocument } from '../project_document.ts';
import { next_actor_place } from './new_actor_place.ts';

/**
 * Two people may add an actor at the same moment, at the same place: one would hide the other. Gives the operations that
 * move the user's own, which `base` lacks and `mine` has; `joined` has those of the others, too.
 */
export function places_apart(base: ProjectDocument, mine: ProjectDocument, joined: ProjectDocument): JSONOpList[] {
  const own = mine.theatre.actors;
  const { actors } = joined.theatre;
  const theirs = Object.values(actors).filter(({ id }) => !own[id] && !base.theatre.actors[id]);
  if (theirs.length === 0) return [];
  const moved = { ...actors };
  return Object.values(actors).flatMap((actor): JSONOpList[] => {
    const { id, scene, x, y } = actor;
    const is_new = own[id] && !base.theatre.actors[id];
    if (!is_new || !theirs.some((other) => other.scene === scene && other.x === x && other.y === y)) return [];
    const place = next_actor_place(scene, actor, { ...joined, theatre: { ...joined.theatre, actors: moved } });
    moved[id] = { ...actor, x: place.x, y: place.y };
    return (['x', 'y'] as const).map((axis) => ['theatre', 'actors', id, axis, { r: actor[axis], i: place[axis] }]);
  });
}
