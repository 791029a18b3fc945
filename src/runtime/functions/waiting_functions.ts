import type { FunctionTable } from './function_parts.ts';

/** Blocks of sounds, recordings and videos, whose players the editor does not have yet: scripts go on past them. */
const statements = [
  'play_audio',
  'play_audio_2',
  'play_audio_and_wait',
  'play_audio_and_wait_2',
  'play_words_audio',
  'play_words_audio_wait',
  'play_ask_record',
  'self_ask_record',
  'set_speaking_language',
  'set_volume_or_rate',
  'set_volume_or_rate_2',
  'change_volume_or_rate',
  'change_volume_or_rate_2',
  'stop_audio_2',
  'stop_all_audios',
  'midi_play_note',
  'midi_play_num_note',
  'midi_wait',
  'enable_voice_detection',
  'play_video',
  'play_video_until_end',
  'continue_pause_video',
  'show_hide_video',
  'ask_and_choose',
  'translate',
];

/** Their reporters, with what they give meanwhile. */
const reporters = {
  get_audios: '',
  get_whole_audios: '',
  midi_get: 0,
  get_voice_volume: 0,
  get_choice: '',
  get_choice_index: 0,
  get_choice_or_index: '',
};

export const waiting_domain_functions = (): FunctionTable => ({
  ...Object.fromEntries(statements.map((type) => [type, () => undefined])),
  ...Object.fromEntries(Object.entries(reporters).map(([type, value]) => [type, () => value])),
  /** Without its service a text stays as it is. */
  translate_result: ({ text }) => text ?? '',
});
