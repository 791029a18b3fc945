/** The project's sounds on their way from the document to the player, and back into what is saved. */
import { app_store } from '#app/store/app_store.ts';
import { in_slices } from '#app/utils/in_slices.ts';
import { sleep } from '#app/utils/sleep.ts';
import { is_data_url, is_url } from '#app/utils/urls.ts';
import { add_audio_url, get_audio_url, set_audio_base64_url } from '#assets/resources/audio_url_registry.ts';
import { FETCH_ATTEMPTS } from '#assets/resources/fetch_file.ts';
import { fetch_image_data_url } from '#assets/resources/image_url_fetcher.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { open_document } from '#document/open_document.ts';
import type { AudioRecord } from '#document/project_document.ts';
import { open_project_signal } from '#document/project_info.ts';
import type { NewResource } from '#document/publish_resources.ts';
import { action_update_audio_order } from './audio_order_state.ts';
import { type AudioEntry, action_add_audio, action_add_audios, action_clear_audios } from './audio_state.ts';
import { AudioPlayer, DecodeError } from './playback/audio_player.ts';
import { normalise_sound_levels } from './sound_levels.ts';
import { upload_sound_data, upload_sound_in_background } from './sound_uploads.ts';
import { show_sound_upload_error } from './upload_errors.ts';

/** Packages and older files carry the data in `base64_url`. */
type StoredSound = AudioRecord & { base64_url?: string };

/** Sounds of the open project whose data the decoder has refused. */
const refused = new Set<string>();

/** Resolves with the sound as a data URL. */
export async function download_sound(url: string): Promise<string> {
  const data = await fetch_image_data_url(url);
  // A hotspot's sign-in page is a failed download, not a damaged sound.
  if (!data || data.startsWith('data:text/html')) throw new Error(`There is no sound at ${url}.`);
  return data;
}

/** Gives the player the levels that the project has for the sound. */
export function apply_sound_levels(id: string) {
  const entry = app_store.get_state().audio_state[id];
  if (!entry) return;
  AudioPlayer.set_volume(id, entry.volume);
  AudioPlayer.set_rate(id, entry.playback_rate || 1);
}

/** Undoes what a program has done to volumes and speeds. */
export function reset_sound_levels() {
  for (const id of Object.keys(app_store.get_state().audio_state)) apply_sound_levels(id);
}

/** Ms between two changes of the list: each copies it and draws it anew, and a project may have thousands of sounds. */
const LISTING_PACE = 250;
let last_listing = -LISTING_PACE;
/** Of the sounds that have been decoded and are still listed as "loading". */
const durations = new Map<string, number>();

function list_as_loaded(id: string, duration: number) {
  if (!durations.size) setTimeout(list_decoded_sounds, last_listing + LISTING_PACE - performance.now());
  durations.set(id, duration);
}

function list_decoded_sounds() {
  const listed = app_store.get_state().audio_state;
  const loaded = [...durations].flatMap(([id, duration]) => {
    const entry = listed[id];
    return entry ? { ...entry, duration, loaded: 'loaded' as const } : [];
  });
  durations.clear();
  app_store.dispatch(action_add_audios(loaded));
  last_listing = performance.now();
}

/** Fails also when the sound has been deleted during the download, or the project closed. */
async function download_project_sound(id: string, url: string) {
  const data = await download_sound(url);
  if (get_audio_url(id)?.cdn_url !== url) throw new Error('The project has no such sound any more.');
  return data;
}

async function load_sound_into_player({ id, cdn_url }: AudioRecord) {
  // A co-editor's sound is known by its URL alone.
  if (!get_audio_url(id)) add_audio_url(id, cdn_url ?? '', '');
  const { base64_url, cdn_url: url = '' } = get_audio_url(id) ?? {};
  const data = base64_url || download_project_sound(id, url);
  // The player knows it from now on: a program that starts during the download must be heard.
  const decoded = AudioPlayer.load(id, data);
  apply_sound_levels(id);
  const [duration, data_url] = await Promise.all([decoded, data]);
  set_audio_base64_url(id, data_url);
  list_as_loaded(id, duration);
  await get_resource_manager().save_to_indexed_db(data_url, id);
}

function loading_entry(sound: AudioRecord): AudioEntry {
  const { id, name, playback_rate, volume, effects } = normalise_sound_levels(sound);
  return { id, name, playback_rate, volume, effects, loaded: 'loading', is_playing: false };
}

/** Lists a sound of the document as "loading", and as "loaded" once it can be played. Never rejects. */
export function load_document_sound(sound: AudioRecord) {
  app_store.dispatch(action_add_audio(loading_entry(sound)));
  return load_listed_sounds([sound]);
}

/** Says once which of them are damaged. Those that a lost line has kept back are fetched again. */
async function load_listed_sounds(sounds: AudioRecord[]) {
  const project = open_project_signal();
  for (const { id } of sounds) refused.delete(id);
  const is_missing = ({ id }: AudioRecord) =>
    app_store.get_state().audio_state[id]?.loaded === 'loading' && !refused.has(id);
  for (const delay of FETCH_ATTEMPTS) {
    if (delay) await sleep(delay);
    const missing = sounds.filter(is_missing);
    if (project.aborted || !missing.length) return;
    const damaged = (await Promise.all(missing.map(load_listed_sound))).flat();
    if (damaged.length && !project.aborted) show_sound_upload_error('decode', damaged);
  }
}

/** Gives the name of a sound that the decoder refuses. */
async function load_listed_sound(sound: AudioRecord): Promise<string[]> {
  const { id, name } = sound;
  try {
    await load_sound_into_player(sound);
    return [];
  } catch (error) {
    console.warn(`The sound "${name}" could not be loaded`, error);
    if (!(error instanceof DecodeError)) return [];
    refused.add(id);
    return [name];
  }
}

/** The sounds of a package that the project lacks, to be published like new ones. */
export function new_package_sounds(audio: Record<string, StoredSound>): (NewResource & { sound: StoredSound })[] {
  const missing = Object.values(audio).filter(({ id }) => !open_document().audio[id]);
  return missing.map((sound) => {
    const { url = '', cdn_url = '', base64_url } = sound;
    const data = is_data_url(url) ? url : base64_url;
    const known_url = [url, cdn_url].find(is_url) ?? '';
    return { sound, url: known_url, upload: data ? () => upload_sound_data(data) : undefined };
  });
}

/** Takes over the sounds of a project file, or adds those of a package. Nothing waits until they can be played. */
export function load_project_sounds(audio: Record<string, StoredSound>, file_kind: 'tpx' | 'tpxp') {
  const listed: AudioRecord[] = [];
  for (const { base64_url = '', ...sound } of Object.values(audio)) {
    const { id, url = '' } = sound;
    const cdn_url = is_url(url) ? url : (sound.cdn_url ?? '');
    add_audio_url(id, cdn_url, is_data_url(url) ? url : base64_url);
    const known = open_document().audio[id];
    if (file_kind === 'tpxp' && !known) project_doc_ops.audio.add_audio({ ...normalise_sound_levels(sound), cdn_url });
    else listed.push(known ?? sound);
  }
  app_store.dispatch(action_add_audios(listed.map(loading_entry)));
  void load_listed_sounds(listed);
  void in_slices(Object.values(audio), ({ id }) => upload_sound_in_background(id), open_project_signal());
  app_store.dispatch(action_update_audio_order([...open_document().audio_order]));
}

export function unload_project_sounds() {
  const ids = Object.keys(app_store.get_state().audio_state);
  app_store.dispatch(action_clear_audios());
  for (const id of ids) AudioPlayer.unload(id);
  durations.clear();
  refused.clear();
}

/**
 * The records to save, with empty URLs for the saver to fill. A sound that is still loading, or whose download has
 * failed, is among them: only one that the decoder has refused is left out.
 */
export function get_saved_sounds(): Record<string, AudioRecord> {
  const sounds = Object.values(open_document().audio).filter(({ id }) => !refused.has(id));
  return Object.fromEntries(
    sounds
      .map(normalise_sound_levels)
      .map(({ id, name, effects, playback_rate, volume }) => [
        id,
        { id, name, effects, playback_rate, volume, cdn_url: '', url: '' },
      ]),
  );
}

export const get_saved_sound_order = () => open_document().audio_order.filter((id) => !refused.has(id));
