import { v4 as new_id } from 'uuid';
import { sound_manager } from '#features/sounds/sound_manager.ts';
import { speak_by_system } from '#features/sounds/voice/speech.ts';
import { get_text2audio_url } from './cloud_ai_requests.ts';

/** Speaks by the service, or else by a voice of the system. Returns what stops it; `on_end` is not called then. */
export function speak_translation(text: string, language: string, on_end: () => void) {
  const id = new_id();
  let is_wanted = true;
  let silence = () => sound_manager.stop(id);
  const end = () => is_wanted && on_end();
  void get_text2audio_url(text).then((url) => {
    if (!is_wanted) return;
    if (url) sound_manager.play_url(url, end, end, id, end);
    else silence = speak_by_system(text, language, end);
  });
  return () => {
    is_wanted = false;
    silence();
  };
}
