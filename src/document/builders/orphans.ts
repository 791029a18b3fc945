import { without_image } from '../entities/owned_styles.ts';
import { get_scene_actor_ids } from '../entities/scene_actors.ts';
import type { ProjectDocument, TheatreRecord } from '../project_document.ts';

type Entities = Pick<TheatreRecord, 'scenes' | 'groups' | 'actors' | 'styles'> &
  Pick<ProjectDocument, 'variables' | 'variable_order'>;

const keep = <V>(records: Record<string, V>, is_kept: (id: string, record: V) => boolean): Record<string, V> =>
  Object.fromEntries(Object.entries(records).filter(([id, record]) => is_kept(id, record)));

/** What a project saves: no group without a scene, no actor without a group, and nothing that belonged to them. */
export function remove_orphan_entities({ theatre, variables, variable_order }: ProjectDocument): Entities {
  const group_records = theatre.groups ?? {};
  const scenes = Object.fromEntries(
    Object.entries(theatre.scenes).map(([id, scene]) => [
      id,
      { ...scene, group_order: (scene.group_order ?? []).filter((group_id) => group_records[group_id]) },
    ]),
  );
  const used_groups = new Set(Object.values(scenes).flatMap((scene) => scene.group_order));
  const groups = Object.fromEntries(
    Object.entries(group_records)
      .filter(([id]) => used_groups.has(id))
      .map(([id, group]) => [id, { ...group, actors: group.actors.filter((actor_id) => theatre.actors[actor_id]) }]),
  );
  const used_actors = new Set(Object.keys(scenes).flatMap((id) => get_scene_actor_ids(id, { scenes, groups })));
  const actors = keep(theatre.actors, (id) => used_actors.has(id));
  const used_styles = new Set([...Object.values(scenes), ...Object.values(actors)].flatMap((entity) => entity.styles));
  const styles = keep(theatre.styles, (id) => used_styles.has(id));
  const kept_variables = keep(
    variables,
    (_, { is_global, current_entity: owner = '' }) => is_global || !theatre.actors[owner] || used_actors.has(owner),
  );
  return {
    scenes,
    groups,
    actors,
    styles: Object.fromEntries(Object.entries(styles).map(([id, style]) => [id, without_image(style)])),
    variables: kept_variables,
    variable_order: (variable_order ?? []).filter((id) => kept_variables[id]),
  };
}
