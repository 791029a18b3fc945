import { v5 as derive_id } from 'uuid';
import { is_same } from './changes_between.ts';
import { update_values } from './update_values.ts';

type Group = { actors: string[]; scene: string; is_group?: unknown };
type Dressed = { styles: string[]; current_style_id: string };
type Theatre = {
  actors: Record<string, Dressed & { scene: string }>;
  groups: Record<string, Group>;
  scenes: Record<string, Dressed & { group_order: string[] }>;
  scenes_order: string[];
  styles: object;
};

/** Everybody who repairs a theatre makes a lost actor's group with the same id. */
const GROUP_IDS = '5b0fd0a4-6f0c-4bb1-a2cf-7a3f0b3b9a57';

const once = (ids: string[]) => [...new Set(ids)];

/** The first list that names an id keeps it. */
const find_holders = (lists: [holder: string, ids: string[]][]) =>
  new Map(lists.toReversed().flatMap(([holder, ids]) => ids.map((id) => [id, holder])));

/** An actor or a scene wears one of its own styles. */
export function dress({ styles, current_style_id }: Dressed, present: object): Dressed {
  const own = once(styles).filter((id) => Object.hasOwn(present, id));
  return { styles: own, current_style_id: own.includes(current_style_id) ? current_style_id : (own[0] ?? '') };
}

/** The very same record when it has them already. */
const with_props = <R extends object>(record: R, props: Partial<R>): R =>
  Object.entries(props).every(([key, value]) => is_same(record[key as keyof R], value))
    ? record
    : { ...record, ...props };

const update_all = <R extends object>(records: Record<string, R>, props_of: (id: string, record: R) => Partial<R>) =>
  update_values(records, (record, id) => with_props(record, props_of(id, record)));

/** A group that somebody has made keeps its actors before those that are there for one actor alone. */
function group_all({ actors, groups }: Theatre): Record<string, Group> {
  const by_rank = Object.entries(groups).toSorted(([, a], [, b]) => Number(!a.is_group) - Number(!b.is_group));
  const group_of = find_holders(by_rank.map(([id, group]) => [id, group.actors]));
  const own_group = (actor_id: string, scene: string) => {
    let id = derive_id(actor_id, GROUP_IDS);
    while (Object.hasOwn(groups, id)) id = derive_id(id, GROUP_IDS);
    return [id, { id, name: '', is_fold: false, is_group: false, actors: [actor_id], scene, visible: true }];
  };
  const cleaned = update_all(groups, (group_id, group) => ({
    actors: once(group.actors).filter((id) => Object.hasOwn(actors, id) && group_of.get(id) === group_id),
  }));
  return Object.fromEntries([
    ...Object.entries(cleaned).filter(([, group]) => group.is_group || group.actors.length > 0),
    ...Object.entries(actors).flatMap(([id, { scene }]) => (group_of.has(id) ? [] : [own_group(id, scene)])),
  ]);
}

/**
 * Panels and the stage show what the lists name. Gives the theatre in which these name every scene, every group in one
 * scene and every actor in one group, each once, and nothing that is gone, as the lists of styles do, of which one is worn.
 * What was in no list comes on top of its scene, or else of the first one. A theatre in which all this holds is given back
 * itself.
 */
export function consistent_theatre<T extends Theatre>(theatre: T): T {
  const { actors, scenes } = theatre;
  const is_scene = (id: string) => Object.hasOwn(scenes, id);
  const scenes_order = once([...theatre.scenes_order, ...Object.keys(scenes)]).filter(is_scene);
  if (scenes_order.length === 0) return theatre;
  const groups = group_all(theatre);
  const scene_of = find_holders(Object.entries(scenes).map(([id, { group_order }]) => [id, group_order]));
  const unlisted = Object.entries(groups).filter(([id]) => !scene_of.has(id));
  for (const [id, { scene }] of unlisted) scene_of.set(id, [scene, ...scenes_order].find(is_scene) as string);
  const shown_in = find_holders(
    Object.entries(groups).map(([id, group]) => [scene_of.get(id) as string, group.actors]),
  );
  const changed = {
    scenes_order,
    scenes: update_all(scenes, (scene_id, scene) => ({
      ...dress(scene, theatre.styles),
      group_order: once([...unlisted.map(([id]) => id), ...scene.group_order]).filter(
        (id) => Object.hasOwn(groups, id) && scene_of.get(id) === scene_id,
      ),
    })),
    groups: update_all(groups, (id) => ({ scene: scene_of.get(id) })),
    actors: update_all(actors, (id, actor) => ({ ...dress(actor, theatre.styles), scene: shown_in.get(id) })),
  };
  return with_props(theatre, changed as Partial<T>);
}
