import { randomUUID } from 'node:crypto';
import type { JSONOpList } from 'ot-json1';
import type { SharedProject } from './document_shape.ts';

/** Actors that are in a scene and in no group. Editors do not list them, and a save leaves them out. */
function ungrouped_actors({ theatre: { actors, groups, scenes } }: SharedProject) {
  const grouped = new Set(Object.values(groups).flatMap((group) => group.actors));
  return Object.entries(actors).filter(([id, { scene }]) => !grouped.has(id) && Object.hasOwn(scenes, scene));
}

/** From the last on, so that the places stay right. */
const drop_from_list = (path: string[], ids: string[], is_lost: (id: string) => boolean) =>
  ids.flatMap((id, index): JSONOpList[] => (is_lost(id) ? [[...path, index, { r: true }]] : [])).toReversed();

/**
 * Somebody may put an actor into a group while a co-editor deletes it. Panels count all that the lists name, so those
 * lose it, and a group goes that was there for this actor alone.
 */
function drop_lost_actors({ theatre: { actors, groups, scenes } }: SharedProject): JSONOpList[] {
  const is_lost = (id: string) => !Object.hasOwn(actors, id);
  const changed = Object.entries(groups).filter(([, group]) => group.actors.some(is_lost));
  if (changed.length === 0) return [];
  const empty = new Set(changed.flatMap(([id, group]) => (!group.is_group && group.actors.every(is_lost) ? id : [])));
  return [
    ...changed.flatMap(([id, group]) =>
      empty.has(id)
        ? [['theatre', 'groups', id, { r: true }] as JSONOpList]
        : drop_from_list(['theatre', 'groups', id, 'actors'], group.actors, is_lost),
    ),
    ...Object.entries(scenes).flatMap(([id, { group_order }]) =>
      drop_from_list(['theatre', 'scenes', id, 'group_order'], group_order, (group_id) => empty.has(group_id)),
    ),
  ];
}

/**
 * Somebody may put an actor into a group that a co-editor deletes at the same moment. Gives the operations after which
 * each actor that has lost its group so has one of its own, on top of its scene.
 */
export function regroup_actors(before: SharedProject, now: SharedProject): JSONOpList[] {
  if (before.theatre.groups === now.theatre.groups && before.theatre.actors === now.theatre.actors) return [];
  const known = new Set(ungrouped_actors(before).map(([id]) => id));
  const regrouped = ungrouped_actors(now)
    .filter(([id]) => !known.has(id))
    .flatMap(([actor_id, { scene }]): JSONOpList[] => {
      const id = randomUUID();
      const group = { id, name: '', is_fold: false, is_group: false, actors: [actor_id], scene, visible: true };
      return [
        ['theatre', 'groups', id, { i: group }],
        ['theatre', 'scenes', scene, 'group_order', 0, { i: id }],
      ];
    });
  return [...drop_lost_actors(now), ...regrouped];
}
