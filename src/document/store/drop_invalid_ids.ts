import { consistent_theatre } from '#coll';
import { map_values } from '../builders/map_values.ts';
import type { ProjectDocument } from '../project_document.ts';

/**
 * Brings the lists in line with the records. Panels count positions in the lists that they show, so the document must not
 * hold more than they do.
 */
export function drop_invalid_ids(doc: ProjectDocument): ProjectDocument {
  const theatre = consistent_theatre(doc.theatre);
  const with_styles = <E extends { styles: string[] }>(entity: E): E => {
    const styles = existing(entity.styles, theatre.styles);
    return styles === entity.styles ? entity : { ...entity, styles };
  };
  return {
    ...doc,
    theatre: {
      ...theatre,
      actors: map_values(theatre.actors, with_styles),
      scenes: map_values(theatre.scenes, with_styles),
    },
    audio_order: existing(doc.audio_order, doc.audio),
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
