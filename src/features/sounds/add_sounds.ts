/** New sounds, from files, the material library and the recorder. They are added one at a time. */

import { v4 as new_id } from 'uuid';
import { get_language } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { hide_toast, remove_toast, show_toast, update_toast } from '#app/store/toast_state.ts';
import { split_file_name } from '#app/utils/files.ts';
import { read_as_data_url } from '#app/utils/read_files.ts';
import { create_task_queue } from '#app/utils/task_queue.ts';
import { add_audio_url } from '#assets/resources/audio_url_registry.ts';
import { offline_material_folder } from '#assets/resources/default_resource_images.ts';
import { note_addition } from '#document/additions.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { check_name } from '#document/naming/name_rules.ts';
import { MAX_NAME_LENGTH, unique_numbered_name_capped } from '#document/naming/unique_names.ts';
import { open_document } from '#document/open_document.ts';
import { open_project_signal } from '#document/project_info.ts';
import { is_line_failure, publish_resources } from '#document/publish_resources.ts';
import { download_sound } from './audio_resources.ts';
import { AudioPlayer, DecodeError } from './playback/audio_player.ts';
import { upload_sound_data, upload_sound_in_background } from './sound_uploads.ts';
import { type SoundErrorKind, show_sound_upload_error, sound_error_kind, sound_error_kinds } from './upload_errors.ts';

const MAX_FILE_SIZE = 10 * 1024 * 1024;
const FILE_TYPES = ['audio/mp3', 'audio/wav', 'audio/mpeg'];
const PROGRESS_TOAST = 'audio/upload_status/uploading-id';
/** Milliseconds for the menus of blocks to learn of a new sound, before one of them is set to it. */
const MENU_DELAY = 200;

/** A name that no other sound has; `old_name` is that of the sound to be renamed. */
export function unique_sound_name(name: string, old_name?: string) {
  const others = Object.values(open_document().audio).filter((sound) => sound.name !== old_name);
  return unique_numbered_name_capped(others, name);
}

const is_data = (url: string) => url.startsWith('data:');

/** Co-editors cannot reach this computer's copy of the library. */
const is_known_to_all = (url: string) => !is_data(url) && !url.includes(offline_material_folder);

async function add_sound_to_project(name: string, url: string, project: AbortSignal) {
  const id = new_id();
  try {
    const data = is_data(url) ? url : await download_sound(url);
    // Decoded first: what cannot be played never enters the project.
    await AudioPlayer.load(id, data);
    const sound = { url: is_known_to_all(url) ? url : '', upload: () => upload_sound_data(data) };
    await publish_resources([sound]);
    check_still_open(project);
    const cdn_url = sound.url || (is_data(url) ? '' : url);
    add_audio_url(id, cdn_url, data);
    upload_sound_in_background(id);
    const levels = { effects: [], volume: 1, playback_rate: 1 };
    project_doc_ops.audio.add_audio({ id, name: unique_sound_name(name), cdn_url, ...levels });
    return id;
  } catch (error) {
    AudioPlayer.unload(id);
    throw error;
  }
}

function check_still_open(project: AbortSignal) {
  if (project.aborted) throw new Error('The project of the sound is closed.');
}

const in_turn = create_task_queue();

/** Resolves with the sound's id when it is in the project; rejects also when that has been closed meanwhile. */
function enqueue_sound_add(name: string, get_url: () => string | Promise<string>): Promise<string> {
  const project = open_project_signal();
  const added = in_turn(async () => {
    check_still_open(project);
    return add_sound_to_project(name, await get_url(), project);
  });
  return note_addition(added);
}

/** Says "Uploading" during the work, and "success" only if that tells of an added sound. */
async function with_progress_toast(add: () => Promise<unknown>) {
  const id = PROGRESS_TOAST;
  // The one of the last import may still be showing.
  app_store.dispatch(remove_toast(id));
  app_store.dispatch(show_toast({ id, content: 'audio/upload_status/uploading', timeout: false }));
  let is_added: unknown;
  try {
    is_added = await add();
  } finally {
    const success = { id, content: 'audio/upload_status/success', type: 'success', timeout: 3000 };
    app_store.dispatch(is_added ? update_toast(success) : hide_toast(id));
  }
}

/** Adds the MP3 and WAV files among these, and says once for each reason why others were left out. */
export async function add_sound_files(files: File[]) {
  const errors = new Map<SoundErrorKind, string[]>();
  const refuse = (kind: SoundErrorKind, { name }: File) => void errors.set(kind, [...(errors.get(kind) ?? []), name]);
  const project = open_project_signal();
  let line_failure: unknown;
  const read = (file: File) => {
    if (line_failure) throw line_failure;
    return read_as_data_url(file);
  };
  const add_file = async (file: File) => {
    if (!FILE_TYPES.includes(file.type)) return refuse('file_type', file);
    if (file.size > MAX_FILE_SIZE) return refuse('size', file);
    const { name, type } = check_name(split_file_name(file.name).file_name, '');
    try {
      const id = await enqueue_sound_add(name.slice(0, MAX_NAME_LENGTH).trim(), () => read(file));
      if (type === 'notice') refuse('name', file);
      return id;
    } catch (error) {
      console.warn(`${file.name} could not be added`, error);
      // Whoever has opened another project has left the files behind.
      if (project.aborted) return undefined;
      if (is_line_failure(error)) line_failure = error;
      refuse(sound_error_kind(error), file);
    }
  };
  await with_progress_toast(async () => (await Promise.all(files.map(add_file))).some(Boolean));
  for (const kind of sound_error_kinds) {
    const names = errors.get(kind);
    if (names) show_sound_upload_error(kind, names, files.length > 1);
  }
}

/** `name` is the Chinese one. */
type LibrarySound = { name: string; en_name?: string; tw_name?: string; preview: string | string[] };

/** Adds a sound of the material library. `take`, of the block's menu that has asked for it, gets its id. */
export async function add_library_sound(
  { name, en_name, tw_name, preview }: LibrarySound,
  take?: (id: string) => void,
) {
  const translations: Record<string, string | undefined> = { en: en_name, fr: en_name, tw: tw_name };
  try {
    const id = await enqueue_sound_add(translations[get_language()] || name, () => [preview].flat()[0] ?? '');
    if (take) setTimeout(() => take(id), MENU_DELAY);
  } catch (error) {
    if (error instanceof DecodeError) show_sound_upload_error('decode');
    throw error;
  }
}

export const add_recorded_sound = (recording: Blob, name: string) =>
  with_progress_toast(() => enqueue_sound_add(name, () => read_as_data_url(recording)));
