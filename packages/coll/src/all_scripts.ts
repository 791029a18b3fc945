/** Each scene and each actor of a project has scripts of its own. */
type Project = { theatre: Record<'scenes' | 'actors', Record<string, { block_data_json: unknown }>> };

type ScriptsOf<P extends Project> = P['theatre']['scenes'][string]['block_data_json'];

export const scripts_in = <P extends Project>({ theatre }: P): ScriptsOf<P>[] =>
  Object.values({ ...theatre.scenes, ...theatre.actors }).map(({ block_data_json }) => block_data_json);

/** The project with other scripts. What is the same stays the same object. */
export function map_scripts<P extends Project>(
  project: P,
  change: (scripts: ScriptsOf<P>, entity_id: string) => ScriptsOf<P>,
): P {
  function follow<E extends { block_data_json: unknown }>(entities: Record<string, E>): Record<string, E> {
    const changed = Object.entries(entities).flatMap(([id, entity]) => {
      const block_data_json = change(entity.block_data_json, id);
      return block_data_json === entity.block_data_json ? [] : [[id, { ...entity, block_data_json }]];
    });
    return changed.length === 0 ? entities : { ...entities, ...Object.fromEntries(changed) };
  }
  const { theatre } = project;
  return { ...project, theatre: { ...theatre, scenes: follow(theatre.scenes), actors: follow(theatre.actors) } };
}
