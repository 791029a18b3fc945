import { randomUUID } from 'node:crypto';
import type { JSONOpList } from 'ot-json1';
import type { SharedProject } from './document_shape.ts';

/** Actors that are in a scene and in no group. Editors do not list them, and a save leaves them out. */
function ungrouped_actors({ theatre: { actors, groups, scenes } }: SharedProject) {
  const grouped = new Set(Object.values(groups).flatMap((group) => group.actors));
  return Object.entries(actors).filter(([id, { scene }]) => !grouped.has(id) && Object.hasOwn(scenes, scene));
}

/**
 * Somebody may put an actor into a group that a co-editor deletes at the same moment. Gives the operations after which
 * each actor that has lost its group so has one of its own, on top of its scene.
 */
export function regroup_actors(before: SharedProject, now: SharedProject): JSONOpList[] {
  if (before.theatre.groups === now.theatre.groups && before.theatre.actors === now.theatre.actors) return [];
  const known = new Set(ungrouped_actors(before).map(([id]) => id));
  return ungrouped_actors(now)
    .filter(([id]) => !known.has(id))
    .flatMap(([actor_id, { scene }]): JSONOpList[] => {
      const id = randomUUID();
      const group = { id, name: '', is_fold: false, is_group: false, actors: [actor_id], scene, visible: true };
      return [
        ['theatre', 'groups', id, { i: group }],
        ['theatre', 'scenes', scene, 'group_order', 0, { i: id }],
      ];
    });
}
