import { app_store } from '#app/store/app_store.ts';
import { remove_audio_urls } from '#assets/resources/audio_url_registry.ts';
import { clear_broken_styles } from '#assets/resources/broken_styles.ts';
import { clear_pending_resources } from '#assets/resources/pending_resources.ts';
import { forget_stand_ins } from '#assets/resources/stand_ins.ts';
import { remove_style_urls } from '#assets/resources/style_url_registry.ts';
import { load_styles_into_stage } from '#document/entities/load_styles.ts';
import type { ProjectDocument, StyleRecord } from '#document/project_document.ts';
import { action_set_load_resource_state } from './load_progress_state.ts';

/** Forgets the images and sounds of the project before. */
export function forget_resources() {
  clear_pending_resources();
  remove_audio_urls();
  remove_style_urls();
  clear_broken_styles();
  forget_stand_ins();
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

/** Ms. At each step of the loader's count the whole page looks for changes. */
const STEP = 50;

/** Brings them to the stage, and counts them for the loader. */
export function load_images(styles: Record<string, StyleRecord>) {
  const load_resource = Object.keys(styles).length;
  let loaded_resource = 0;
  let next_step: ReturnType<typeof setTimeout> | undefined;
  function show_count() {
    next_step = undefined;
    app_store.dispatch(action_set_load_resource_state({ load_resource, loaded_resource }));
  }
  show_count();
  return load_styles_into_stage(styles, () => {
    loaded_resource += 1;
    next_step ??= setTimeout(show_count, STEP);
  }).finally(() => clearTimeout(next_step));
}
