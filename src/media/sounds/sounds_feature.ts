import { editor_parts } from '#document/editor_parts.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { waiting_functions } from '#runtime/functions/waiting_functions.ts';
import { audio_effects } from './audio_effects.ts';
import { load_sounds } from './load_sounds.ts';

const reporters = {
  get_audios: '',
  get_whole_audios: '',
  get_voice_volume: 0,
  get_choice: '',
  get_choice_index: 0,
  get_choice_or_index: '',
};
const statements = [
  'play_audio',
  'play_audio_2',
  'play_audio_and_wait',
  'play_audio_and_wait_2',
  'set_volume_or_rate',
  'set_volume_or_rate_2',
  'change_volume_or_rate',
  'change_volume_or_rate_2',
  'stop_audio_2',
  'stop_all_audios',
  'play_ask_record',
  'self_ask_record',
  'enable_voice_detection',
  'ask_and_choose',
];

export function install_sounds() {
  project_doc_adapter.registerEffects(audio_effects, 'audio');
  project_hooks.add({ sounds: { open: load_sounds, close: () => editor_parts.AudioPlayerModule?.stop_all_audio() } });
  function_groups.add({ sounds: () => waiting_functions(statements, reporters) });
}
