import { map_values } from '../builders/map_values.ts';
import type { GroupRecord, ProjectDocument } from '../project_document.ts';

/**
 * Leaves out list entries whose record is missing, and implicit groups that lose their actor with it. Panels
 * count positions in the lists that they show, so the document must not hold more than they do.
 */
export function drop_invalid_ids(doc: ProjectDocument): ProjectDocument {
  const { theatre, audio, audio_order } = doc;
  const { actors, styles } = theatre;
  const groups: Record<string, GroupRecord> = {};
  for (const [id, group] of Object.entries(theatre.groups)) {
    const members = existing(group.actors, actors);
    if (members.length > 0 || group.is_group) groups[id] = with_list(group, 'actors', members);
  }
  const with_styles = <E extends { styles: string[] }>(entity: E) =>
    with_list(entity, 'styles', existing(entity.styles, styles));
  return {
    ...doc,
    theatre: {
      ...theatre,
      groups,
      actors: map_values(actors, with_styles),
      scenes: map_values(theatre.scenes, (scene) =>
        with_list(with_styles(scene), 'group_order', existing(scene.group_order, groups)),
      ),
    },
    audio_order: existing(audio_order, audio),
  };
}

function existing(ids: string[], records: Record<string, unknown>): string[] {
  const valid = ids.filter((id) => records[id]);
  if (valid.length === ids.length) return ids;
  console.warn(
    'Ids without a record are left out',
    ids.filter((id) => !records[id]),
  );
  return valid;
}

const with_list = <R extends object, K extends keyof R>(record: R, key: K, list: R[K]): R =>
  record[key] === list ? record : { ...record, [key]: list };
