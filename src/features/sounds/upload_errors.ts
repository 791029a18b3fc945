import { app_store } from '#app/store/app_store.ts';
import { show_file_notice } from '#ui_kit/notices/show_file_notice.ts';
import { DecodeError } from './playback/audio_player.ts';

/** Title and text of each notice, in the order in which several are shown. */
const notices = {
  size: ['audio/upload_error/single_file_over_limit_title', 'audio/upload_error/file_over_limit_content'],
  file_type: ['audio/upload_error/file_type_error_title', 'audio/upload_error/file_type_error_content'],
  decode: ['audio/upload_error/file_format_error_title', 'audio_decode_error'],
  network: ['upload_error/upload_fail', 'bad_network_notice'],
  name: ['audio/upload_error/name_error', 'name_error/name_info'],
} as const;

export type SoundErrorKind = keyof typeof notices;
export const sound_error_kinds = Object.keys(notices) as SoundErrorKind[];

/** Why a new sound is not in the project. */
export const sound_error_kind = (error: unknown): SoundErrorKind =>
  error instanceof DecodeError ? 'decode' : 'network';

/** `names` are those of the files. `multiple`: several were chosen together. */
export function show_sound_upload_error(kind: SoundErrorKind, names: string[] = [], multiple = false) {
  const [single_title, content] = notices[kind];
  const title = kind === 'size' && multiple ? 'audio/upload_error/multi_files_over_limit_title' : single_title;
  app_store.dispatch(show_file_notice(title, content, names));
}
