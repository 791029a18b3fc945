import { open_document } from './open_document.ts';
import type { ProjectDocument } from './project_document.ts';

/** The keys of the saved project whose values a feature keeps itself while it is loaded. */
type SavedKey =
  | 'hidden_toolbox'
  | 'toolbox_order'
  | 'last_toolbox_order'
  | 'cloud_variables'
  | 'midimusic'
  | 'midi_order'
  | 'matrix'
  | 'models'
  | 'ai_lab'
  | 'painter'
  | 'device_widget_type';
type SavedParts = { [K in SavedKey]: () => ProjectDocument[K] };

const parts: Partial<SavedParts> = {};

/** Features hand in, when they start, what gives their part of the project as it is to be saved. */
export function provide_saved_parts(provided: Partial<SavedParts>) {
  Object.assign(parts, provided);
}

/** A feature's part of the project, to be read only. Without the feature it is the document's, so that saving loses nothing. */
export function saved_part<K extends SavedKey>(key: K): ProjectDocument[K] {
  const part = parts[key] as SavedParts[K] | undefined;
  return part ? part() : open_document()[key];
}
