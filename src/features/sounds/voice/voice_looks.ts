/** What the voice dialog shows in each of its states. Texts are ids of the language pack's `theatre` section. */
import { get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';
import { format_mm_ss } from '#app/utils/texts.ts';

/** Whether the recording itself is wanted, or the words in it. */
export type VoiceType = 'recording' | 'recognition';
export type VoiceState = 'init' | 'recording' | 'done' | 'playing' | 'recognizing' | 'success' | 'failure';

export const theatre_message = (id: string) => get_domain_messages(MessageDomain.Theatre).messages[id] ?? id;

export const central_icons = {
  recorder_btn: 'sound_record',
  terminate_btn: 'sound_terminate',
  recognize_btn: 'sound_record_gray',
  play_btn: 'sound_play',
  stop_btn: 'sound_ternimate_green',
};
type CentralButton = keyof typeof central_icons;

type Look = { central: CentralButton; text?: string; has_side_buttons?: true; panel?: 'recorder' | 'player' };

export function look_of(type: VoiceType, state: VoiceState): Look {
  const is_kept = type === 'recording';
  const looks: Record<VoiceState, Look> = {
    init: { central: 'recorder_btn', text: is_kept ? 'recorder_record' : 'recorder_start' },
    recording: { central: 'terminate_btn', text: 'recorder_recording', panel: 'recorder' },
    done: { central: 'play_btn', has_side_buttons: true, panel: 'player' },
    playing: { central: 'stop_btn', has_side_buttons: true, panel: 'player' },
    recognizing: { central: 'recognize_btn', text: 'recorder_recognizing' },
    success: { central: 'recorder_btn', has_side_buttons: true },
    failure: is_kept
      ? { central: 'play_btn', text: 'recorder_play_fail', has_side_buttons: true }
      : { central: 'recorder_btn', text: 'recorder_error' },
  };
  return looks[state];
}

/** Seconds: how long a recording may be, and from when on the counter shows what is left. */
export const MAX_DURATION = 20;
const COUNTDOWN_START = 15;

/** What stands above the button while recording. */
export function counter_text(seconds: number, message: (id: string) => string) {
  if (seconds < 1) return message('recorder_recording');
  if (seconds < COUNTDOWN_START) return format_mm_ss(seconds);
  return `${message('recorder_time_left_pre')}${MAX_DURATION - seconds}${message('recorder_time_left_post')}`.trim();
}
