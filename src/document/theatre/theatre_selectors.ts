import type { GroupRecord } from '../project_document.ts';
import type { TheatreActor, TheatreScene } from './theatre_records.ts';
import type { TheatreState } from './theatre_state.ts';

export const is_scene = (record: object): record is TheatreScene => 'group_order' in record;

export const get_current_entity = ({
  scenes,
  actors,
  current_entity,
}: Pick<TheatreState, 'scenes' | 'actors' | 'current_entity'>): TheatreScene | TheatreActor | undefined =>
  scenes[current_entity] ?? actors[current_entity];

export const is_scene_selected = (theatre: Pick<TheatreState, 'current_entity' | 'current_scene'>) =>
  theatre.current_entity === theatre.current_scene;

/** The scene itself, the scene whose groups hold the actor, or the current scene for an id of neither. */
export function get_scene_id_by_entity_id(
  theatre: {
    scenes: Record<string, { group_order?: string[] }>;
    groups: Record<string, GroupRecord>;
    current_scene: string;
  },
  id: string,
): string {
  if (theatre.scenes[id]) return id;
  const scene_of_actor = Object.entries(theatre.scenes).find(([, scene]) =>
    scene.group_order?.some((group_id) => theatre.groups[group_id]?.actors.includes(id)),
  );
  return scene_of_actor?.[0] ?? theatre.current_scene;
}
