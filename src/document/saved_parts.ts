import { create_registry } from '#app/registry.ts';
import { open_document } from './open_document.ts';
import type { ProjectDocument } from './project_document.ts';
import { has_taken_over, project_hooks } from './project_hooks.ts';

/** The keys of the saved project whose values a feature keeps itself while it is loaded. */
type SavedKey =
  | 'toolbox_order'
  | 'last_toolbox_order'
  | 'audio'
  | 'audio_order'
  | 'midimusic'
  | 'midi_order'
  | 'matrix'
  | 'models'
  | 'ai_lab'
  | 'painter'
  | 'device_widget_type';
type SavedParts = { [K in SavedKey]: () => ProjectDocument[K] };

const providers = create_registry<{ feature: string; read(): unknown }>('saved part');

/** A feature's share of the saved project. It counts once the `open` of the feature's project hooks has run. */
export function provide_saved_parts(feature: string, parts: Partial<SavedParts>) {
  project_hooks.get(feature);
  for (const [key, read] of Object.entries(parts)) providers.add({ [key]: { feature, read } });
}

/** Read only. Until its feature has taken over the open project it is the document's, so that saving loses nothing. */
export function saved_part<K extends SavedKey>(key: K): ProjectDocument[K] {
  const provider = providers.entries.get(key);
  return provider && has_taken_over(provider.feature) ? (provider.read() as ProjectDocument[K]) : open_document()[key];
}
