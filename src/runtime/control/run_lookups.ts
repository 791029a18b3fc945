import type { ProjectDocument } from '#document/project_document.ts';

/** What block functions look up by name, as the project was at the start of the run. */
export type RunLookups = {
  scenes_order: string[];
  scene_ids: ReadonlyMap<string, string>;
  /** Entity id -> style name -> style id. */
  entity_styles: ReadonlyMap<string, Record<string, string>>;
  /** Only the groups that the user has made. */
  group_actors: ReadonlyMap<string, string[]>;
};

/** Of two things with the same name the later one counts. */
export function build_run_lookups({ theatre }: Pick<ProjectDocument, 'theatre'>): RunLookups {
  const { scenes, actors, groups, styles, scenes_order } = theatre;
  return {
    scenes_order: [...scenes_order],
    scene_ids: new Map(Object.values(scenes).map(({ id, screen_name }) => [screen_name, id])),
    entity_styles: new Map(
      Object.values({ ...scenes, ...actors }).map((entity) => {
        const names = entity.styles.flatMap((id) => (styles[id] ? [[styles[id].name, id]] : []));
        return [entity.id, Object.fromEntries(names)];
      }),
    ),
    group_actors: new Map(
      Object.values(groups)
        .filter(({ is_group }) => is_group)
        .map(({ id, actors: ids }) => [id, [...ids]]),
    ),
  };
}
