import { randomUUID } from 'node:crypto';
import type { Doc, JSONOpList } from 'ot-json1';
import { apply_ops } from '#coll';
import type { SharedProject } from './document_shape.ts';

/** Groups that are in no scene, and actors in no group. Editors do not list them, and a save leaves them out. */
function find_unlisted({ theatre: { actors, groups, scenes } }: SharedProject) {
  const listed = new Set(Object.values(scenes).flatMap(({ group_order }) => group_order));
  const grouped = new Set(Object.values(groups).flatMap((group) => group.actors));
  return {
    groups: Object.keys(groups).filter((id) => !listed.has(id)),
    actors: Object.keys(actors).filter((id) => !grouped.has(id)),
  };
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
 * Somebody may put an actor into a group, or a group into a scene, that a co-editor deletes at the same moment. Such an
 * actor gets a group of its own on top of its scene, and what has lost its scene goes to the first one.
 */
function list_again(before: SharedProject, now: SharedProject): JSONOpList[] {
  const { actors, groups, scenes, scenes_order } = now.theatre;
  const known = find_unlisted(before);
  const unlisted = find_unlisted(now);
  const place = (scene = '') => (Object.hasOwn(scenes, scene) ? scene : String(scenes_order[0]));
  const enter = (scene: string, group_id: string, actor_ids: string[]): JSONOpList[] => [
    ...actor_ids
      .filter((id) => actors[id]?.scene !== scene)
      .map((id): JSONOpList => ['theatre', 'actors', id, 'scene', { r: true, i: scene }]),
    ['theatre', 'scenes', scene, 'group_order', 0, { i: group_id }],
  ];
  return [
    ...unlisted.groups
      .filter((id) => !known.groups.includes(id))
      .flatMap((id) => {
        const scene = place(groups[id]?.scene);
        return [
          ['theatre', 'groups', id, 'scene', { r: true, i: scene }],
          ...enter(scene, id, groups[id]?.actors ?? []),
        ];
      }),
    ...unlisted.actors
      .filter((id) => !known.actors.includes(id))
      .flatMap((actor_id) => {
        const id = randomUUID();
        const scene = place(actors[actor_id]?.scene);
        const group = { id, name: '', is_fold: false, is_group: false, actors: [actor_id], scene, visible: true };
        return [['theatre', 'groups', id, { i: group }], ...enter(scene, id, [actor_id])];
      }),
  ];
}

/** Gives the operations after which scenes and groups list again what two edits have taken out of them together. */
export function regroup_actors(before: SharedProject, now: SharedProject): JSONOpList[] {
  const parts = ['actors', 'groups', 'scenes'] as const;
  if (parts.every((part) => before.theatre[part] === now.theatre[part])) return [];
  const dropped = drop_lost_actors(now);
  const without_lost = apply_ops(now as unknown as Doc, dropped) as unknown as SharedProject;
  return [...dropped, ...list_again(before, without_lost)];
}
