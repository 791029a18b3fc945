import { consistent_theatre } from '#coll';
import type { ProjectDocument } from '../project_document.ts';

/**
 * Brings the lists in line with the records. Panels count positions in the lists that they show, so the document must not
 * hold more than they do.
 */
export function drop_invalid_ids(doc: ProjectDocument): ProjectDocument {
  const { theatre, audio, audio_order } = doc;
  const lost = audio_order.filter((id) => !audio[id]);
  if (lost.length > 0) console.warn('Sounds without a record are left out', lost);
  return {
    ...doc,
    theatre: consistent_theatre(theatre),
    audio_order: audio_order.filter((id) => audio[id]),
  };
}
