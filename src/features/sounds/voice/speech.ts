/** Reads texts aloud: by the speech service, or offline by a voice of the system. */
import { v4 as new_id } from 'uuid';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { show_audio_notice } from '../audio_notice.ts';
import { sound_manager } from '../sound_manager.ts';
import { get_speech_service, type SpeechService } from './speech_service.ts';

/** By the speech service's language codes. */
const voice_languages: Record<string, string> = { jp: 'ja', en: 'en-GB', spa: 'es-ES', fra: 'fr' };

/** Each calls `end` when it is over, however it ends, and returns what silences it. */
export function speak_by_system(text: string, language: string, end: () => void) {
  const fail = () => {
    show_audio_notice('say/not_support', 'error');
    end();
  };
  if (typeof speechSynthesis === 'undefined') {
    queueMicrotask(fail);
    return () => {};
  }
  const utterance = new SpeechSynthesisUtterance(text);
  utterance.rate = 0.8;
  utterance.lang = voice_languages[language] ?? (/[\u0100-\uffff]/.test(text) ? 'zh-CN' : 'en-GB');
  utterance.onend = end;
  utterance.onerror = ({ error }) => (error === 'canceled' || error === 'interrupted' ? end() : fail());
  speechSynthesis.speak(utterance);
  return () => speechSynthesis.cancel();
}

function speak_by_service(service: SpeechService, text: string, end: () => void) {
  const id = new_id();
  let is_wanted = true;
  const play = (url: string) => (url && is_wanted ? sound_manager.play_url(url, end, end, id, end) : end());
  service.get_text2audio_url(text).then(play, end);
  return () => {
    is_wanted = false;
    sound_manager.stop(id);
  };
}

const speeches = new Set<() => void>();

/** Calls back once: when the text has been spoken, was stopped, or cannot be spoken. Returns what stops it. */
export function speak(text: string, language: string, on_over: () => void = () => {}): () => void {
  if (!text.trim()) {
    on_over();
    return () => {};
  }
  const end = () => speeches.delete(stop) && on_over();
  const service = is_desktop_offline_mode() ? undefined : get_speech_service();
  const silence = service ? speak_by_service(service, text, end) : speak_by_system(text, language, end);
  function stop() {
    if (speeches.has(stop)) silence();
    end();
  }
  speeches.add(stop);
  return stop;
}

export function stop_all_speech() {
  for (const stop of [...speeches]) stop();
}
