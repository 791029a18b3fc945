import { update_values } from './update_values.ts';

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
  const follow = <E extends { block_data_json: unknown }>(entities: Record<string, E>) =>
    update_values(entities, (entity, id) => {
      const block_data_json = change(entity.block_data_json, id);
      return block_data_json === entity.block_data_json ? entity : { ...entity, block_data_json };
    });
  const { theatre } = project;
  return { ...project, theatre: { ...theatre, scenes: follow(theatre.scenes), actors: follow(theatre.actors) } };
}
