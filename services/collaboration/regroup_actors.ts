import { randomUUID } from 'node:crypto';
import type { Doc, JSONOpList } from 'ot-json1';
import { apply_ops } from '#coll';
import type { SharedProject } from './document_shape.ts';

const after = (project: SharedProject, ops: JSONOpList[]) =>
  apply_ops(project as unknown as Doc, ops) as unknown as SharedProject;

/** Groups that are in no scene, and actors in no group. Editors do not list them, and a save leaves them out. */
function find_unlisted({ theatre: { actors, groups, scenes } }: SharedProject) {
  const listed = new Set(Object.values(scenes).flatMap(({ group_order }) => group_order));
  const grouped = new Set(Object.values(groups).flatMap((group) => group.actors));
  return {
    groups: new Set(Object.keys(groups).filter((id) => !listed.has(id))),
    actors: new Set(Object.keys(actors).filter((id) => !grouped.has(id))),
  };
}

/** From the last on, so that the places stay right. */
const drop_from_list = (path: string[], ids: string[], is_lost: (id: string) => boolean) =>
  ids.flatMap((id, index): JSONOpList[] => (is_lost(id) ? [[...path, index, { r: true }]] : [])).toReversed();

/** An actor that two people have taken out of a group at the same moment has two of its own. */
function group_of_each({ theatre: { actors, groups } }: SharedProject) {
  const group_of = new Map<string, string>();
  const is_single = ([, group]: [string, Record<string, unknown>]) => Number(!group.is_group);
  for (const [id, group] of Object.entries(groups).toSorted((a, b) => is_single(b) - is_single(a)))
    for (const actor_id of group.actors) if (Object.hasOwn(actors, actor_id)) group_of.set(actor_id, id);
  return group_of;
}

/**
 * Somebody may put an actor into a group while a co-editor deletes it, or delete a group that comes to another scene.
 * Panels count all that the lists name, so those lose it, and a group goes that was there for this actor alone.
 */
function drop_lost(project: SharedProject): JSONOpList[] {
  const { groups, scenes } = project.theatre;
  const group_of = group_of_each(project);
  const dropped = Object.entries(groups).flatMap(([id, { actors, is_group }]): JSONOpList[] => {
    const is_lost = (actor_id: string) => group_of.get(actor_id) !== id;
    const is_empty = !is_group && actors.length > 0 && actors.every(is_lost);
    return is_empty
      ? [['theatre', 'groups', id, { r: true }]]
      : drop_from_list(['theatre', 'groups', id, 'actors'], actors, is_lost);
  });
  const left = after(project, dropped).theatre.groups;
  return [
    ...dropped,
    ...Object.entries(scenes).flatMap(([id, { group_order }]) =>
      drop_from_list(
        ['theatre', 'scenes', id, 'group_order'],
        group_order,
        (group_id) => !Object.hasOwn(left, group_id),
      ),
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
  const enter = (scene: string, group_id: string): JSONOpList => [
    ...['theatre', 'scenes', scene, 'group_order', 0],
    { i: group_id },
  ];
  return [
    ...[...unlisted.groups].filter((id) => !known.groups.has(id)).map((id) => enter(place(groups[id]?.scene), id)),
    ...[...unlisted.actors]
      .filter((id) => !known.actors.has(id))
      .flatMap((actor_id) => {
        const id = randomUUID();
        const scene = place(actors[actor_id]?.scene);
        const group = { id, name: '', is_fold: false, is_group: false, actors: [actor_id], scene, visible: true };
        return [['theatre', 'groups', id, { i: group }], enter(scene, id)];
      }),
  ];
}

/** Records name the scene that lists them, also when somebody has added to a group just as it came to another scene. */
function name_scenes({ theatre: { actors, groups, scenes } }: SharedProject): JSONOpList[] {
  const listed = Object.entries(scenes).flatMap(([scene, { group_order }]) => group_order.map((id) => [id, scene]));
  // Each has one, also in a damaged project.
  const scene_of_group = Object.fromEntries(listed) as Record<string, string>;
  return Object.entries(groups).flatMap(([group_id, group]) => {
    const scene = scene_of_group[group_id];
    if (scene === undefined) return [];
    const set_scene = (kind: string, id: string): JSONOpList => ['theatre', kind, id, 'scene', { r: true, i: scene }];
    return [
      ...(group.scene === scene ? [] : [set_scene('groups', group_id)]),
      ...group.actors
        .filter((id) => Object.hasOwn(actors, id) && actors[id]?.scene !== scene)
        .map((id) => set_scene('actors', id)),
    ];
  });
}

/** Gives the operations after which scenes and groups list again what two edits have taken out of them together. */
export function regroup_actors(before: SharedProject, now: SharedProject): JSONOpList[] {
  const parts = ['actors', 'groups', 'scenes'] as const;
  if (parts.every((part) => before.theatre[part] === now.theatre[part])) return [];
  const dropped = drop_lost(now);
  const listed = [...dropped, ...list_again(before, after(now, dropped))];
  return [...listed, ...name_scenes(after(now, listed))];
}
