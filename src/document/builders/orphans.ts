import { consistent_theatre } from '#coll';
import { without_image } from '../entities/owned_styles.ts';
import type { ProjectDocument, TheatreRecord } from '../project_document.ts';
import { filter_values, map_values } from './map_values.ts';

type Entities = Pick<TheatreRecord, 'scenes' | 'groups' | 'actors' | 'styles'> &
  Pick<ProjectDocument, 'variables' | 'variable_order'>;

/** What a project saves: no group without a scene, no actor without a group, and nothing that belonged to them. */
export function remove_orphan_entities({ theatre, variables, variable_order }: ProjectDocument): Entities {
  const shown_groups = new Set(Object.values(theatre.scenes).flatMap((scene) => scene.group_order));
  const listed_groups = filter_values(theatre.groups ?? {}, (_, id) => shown_groups.has(id));
  const shown_actors = new Set(Object.values(listed_groups).flatMap((group) => group.actors));
  const listed_actors = filter_values(theatre.actors, (_, id) => shown_actors.has(id));
  const { scenes, groups, actors } = consistent_theatre({ ...theatre, groups: listed_groups, actors: listed_actors });
  const used_styles = new Set([...Object.values(scenes), ...Object.values(actors)].flatMap((entity) => entity.styles));
  const styles = filter_values(theatre.styles, (_, id) => used_styles.has(id));
  const kept_variables = filter_values(
    variables,
    ({ is_global, current_entity: owner = '' }) => is_global || !theatre.actors[owner] || Boolean(actors[owner]),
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
