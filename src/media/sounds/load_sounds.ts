import { app_store } from '#app/store/app_store.ts';
import { is_data_url } from '#app/utils/addresses.ts';
import { add_audio_url } from '#assets/resources/audio_url_registry.ts';
import { editor_parts } from '#document/editor_parts.ts';
import type { AudioRecord, ProjectDocument } from '#document/project_document.ts';
import { action_update_audio_order } from './audio_order_state.ts';
import { action_add_audio, action_clear_audios } from './audio_state.ts';

type StoredSound = AudioRecord & { base64_url?: string };

function add_sound(sound: StoredSound) {
  const { id, name, playback_rate, volume, effects, url = '', cdn_url = '', base64_url = '' } = sound;
  const data = is_data_url(url) ? url : base64_url;
  add_audio_url(id, is_data_url(url) ? cdn_url : url || cdn_url, data);
  app_store.dispatch(
    action_add_audio({ id, name, playback_rate, volume, effects, loaded: 'loading', is_playing: false }),
  );
  editor_parts
    .load_project_audio?.(sound)
    .catch((error) => console.error(`The sound "${name}" could not be loaded`, error));
}

/** Takes over the sounds and pieces of music. Nothing waits until they can be played. */
export function load_sounds({ audio, audio_order }: ProjectDocument) {
  app_store.dispatch(action_clear_audios());
  app_store.dispatch(action_update_audio_order([...audio_order]));
  for (const sound of Object.values(audio)) add_sound(sound);
}
