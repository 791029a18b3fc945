import { without_image } from '../entities/owned_styles.ts';
import { get_scene_actor_ids } from '../entities/scene_actors.ts';
import type { ProjectDocument, TheatreRecord } from '../project_document.ts';
import { filter_values, map_values } from './map_values.ts';

type Entities = Pick<TheatreRecord, 'scenes' | 'groups' | 'actors' | 'styles'> &
  Pick<ProjectDocument, 'variables' | 'variable_order'>;

/** What a project saves: no group without a scene, no actor without a group, and nothing that belonged to them. */
export function remove_orphan_entities({ theatre, variables, variable_order }: ProjectDocument): Entities {
  const group_records = theatre.groups ?? {};
  const scenes = map_values(theatre.scenes, (scene) => ({
    ...scene,
    group_order: (scene.group_order ?? []).filter((group_id) => group_records[group_id]),
  }));
  const used_groups = new Set(Object.values(scenes).flatMap((scene) => scene.group_order));
  const groups = map_values(
    filter_values(group_records, (_, id) => used_groups.has(id)),
    (group) => ({ ...group, actors: group.actors.filter((actor_id) => theatre.actors[actor_id]) }),
  );
  const used_actors = new Set(Object.keys(scenes).flatMap((id) => get_scene_actor_ids(id, { scenes, groups })));
  const actors = filter_values(theatre.actors, (_, id) => used_actors.has(id));
  const used_styles = new Set([...Object.values(scenes), ...Object.values(actors)].flatMap((entity) => entity.styles));
  const styles = filter_values(theatre.styles, (_, id) => used_styles.has(id));
  const kept_variables = filter_values(
    variables,
    ({ is_global, current_entity: owner = '' }) => is_global || !theatre.actors[owner] || used_actors.has(owner),
  );
  return {
    scenes,
    groups,
    actors,
    styles: map_values(styles, without_image),
    variables: kept_variables,
    variable_order: (variable_order ?? []).filter((id) => kept_variables[id]),
  };
}
