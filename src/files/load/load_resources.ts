import { remove_audio_urls } from '#assets/resources/audio_url_registry.ts';
import { clear_broken_styles } from '#assets/resources/broken_styles.ts';
import { remove_style_urls } from '#assets/resources/style_url_registry.ts';
import type { ProjectDocument, StyleRecord } from '#document/project_document.ts';

/** Forgets the images and sounds of the project before. */
export function forget_resources() {
  remove_audio_urls();
  remove_style_urls();
  clear_broken_styles();
}

/** The styles that an actor or a scene wears or could wear. */
export function select_used_styles({
  styles,
  actors,
  scenes,
}: ProjectDocument['theatre']): Record<string, StyleRecord> {
  const ids = new Set([...Object.values(actors), ...Object.values(scenes)].flatMap((entity) => entity.styles));
  return Object.fromEntries([...ids].flatMap((id) => (styles[id] ? [[id, styles[id]]] : [])));
}
