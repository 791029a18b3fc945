/** What block functions look up by name, as the project was at the start of the run. */
import type { ProjectDocument } from '#document/project_document.ts';

let scenes_order: readonly string[] = [];
let scene_ids: ReadonlyMap<string, string> = new Map();
/** Entity id -> style name -> style id. */
let entity_styles: ReadonlyMap<string, ReadonlyMap<string, string>> = new Map();
/** Only of the groups that the user has made. */
let group_actors: ReadonlyMap<string, readonly string[]> = new Map();

/** Of two things with the same name the later one counts. */
export function build_run_lookups({ theatre }: Pick<ProjectDocument, 'theatre'>) {
  const { scenes, actors, groups, styles } = theatre;
  scenes_order = [...theatre.scenes_order];
  scene_ids = new Map(Object.values(scenes).map(({ id, screen_name }) => [screen_name, id]));
  entity_styles = new Map(
    Object.values({ ...scenes, ...actors }).map(({ id, styles: ids }) => [
      id,
      new Map(ids.flatMap((style_id) => (styles[style_id] ? [[styles[style_id].name, style_id]] : []))),
    ]),
  );
  const own_groups = Object.values(groups).filter(({ is_group }) => is_group);
  group_actors = new Map(own_groups.map((group) => [group.id, [...group.actors]]));
}

export const get_screens_order = () => scenes_order;
export const get_screen_id_by_name = (name: string) => scene_ids.get(name);

/** The styles of an actor or scene by their names. */
export const get_entity_styles_dict = (entity_id: string) => entity_styles.get(entity_id) ?? new Map<string, string>();

/** The actors of a group; none for an actor that stands alone. */
export const get_group_info = (group_id: string) => group_actors.get(group_id) ?? [];
