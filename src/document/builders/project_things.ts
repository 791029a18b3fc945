import { open_document } from '../open_document.ts';
import type { ProjectDocument } from '../project_document.ts';
import { saved_part } from '../saved_parts.ts';

/** What a project has beside its theatre, saved and published alike. */
export const project_things = ({
  variables,
  variable_order,
}: Pick<ProjectDocument, 'variables' | 'variable_order'>) => ({
  variables,
  variable_order,
  cloud_variables: open_document().cloud_variables,
  audio: saved_part('audio'),
  audio_order: saved_part('audio_order'),
  midimusic: saved_part('midimusic'),
  midi_order: saved_part('midi_order'),
  matrix: saved_part('matrix'),
  models: saved_part('models'),
});
