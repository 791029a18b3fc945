/** Converts a short clip for phones, which play it from sprite sheets and a sound track. */
import { v4 as new_id } from 'uuid';
import { is_online } from '#app/http/check_online.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, show_dialog } from '#app/store/dialog_state.ts';
import { remove_toast, show_toast } from '#app/store/toast_state.ts';
import { settles } from '#app/store/when.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { SaveFailure } from '#features/cloud/save/save_failures.ts';
import { upload_sound_blob } from '#features/sounds/sound_uploads.ts';
import { is_at_work } from '#runtime/control/run_control.ts';
import type { ProbeResult } from '../upload/video_file.ts';
import { show_video_notice } from '../video_notice.ts';
import type { Conversion, ConversionAnswer, ConversionRequest } from './conversion_worker.ts';
import { build_sheet_description, frame_size } from './frame_sheets.ts';

type PendingVideo = ProbeResult & { file: Blob; video_id: string };

/** In seconds; a clip must be shorter. */
const MAX_DURATION = 21;
/** Ms, for the worker. */
const TIMEOUT = 120_000;

const { dispatch } = app_store;
let pending_video: PendingVideo | undefined;
/** Aborted with the reason "deleted" or "closed". */
let conversion: AbortController | undefined;

/** Asks the user whether to convert the clip, if it can be; after the game that was started during the upload. */
export async function offer_conversion(video: PendingVideo) {
  if (!('VideoDecoder' in window) || !(video.duration > 0 && video.duration < MAX_DURATION)) return;
  pending_video = video;
  await settles(() => !is_at_work());
  if (pending_video === video) dispatch(show_dialog({ dialog_type: 'video_convert_wechat' }));
}

/** The user's answer. */
export async function convert_pending_video(confirm: boolean) {
  const video = pending_video;
  pending_video = undefined;
  if (!video || !confirm) return;
  if (!is_online()) return void dispatch(show_toast({ content: 'bad_network_notice', type: 'error' }));

  const controller = new AbortController();
  const { signal } = controller;
  const toast_id = new_id();
  conversion = controller;
  const unsubscribe = app_store.subscribe(() => {
    if (!app_store.get_state().theatre_state.videos[video.video_id]) controller.abort('deleted');
  });
  dispatch(show_toast({ id: toast_id, content: 'video/video_panel/is_converting', type: 'loading', timeout: false }));
  try {
    const { sound_url, img_array, json_array } = await unless_aborted(signal, convert_video(video, signal));
    project_doc_ops.video.add_wechat_data(video.video_id, sound_url, img_array, json_array);
    show_video_notice('convert_completed', 'success');
  } catch (error) {
    if (signal.reason === 'deleted') show_video_notice('cancel_convert/success', 'notice');
    if (signal.aborted) return;
    console.warn('The video could not be converted', error);
    show_video_notice('convert_failed', 'notice');
  } finally {
    conversion = undefined;
    unsubscribe();
    dispatch(remove_toast(toast_id));
  }
}

/** The project is being closed. */
export function abandon_conversion() {
  pending_video = undefined;
  conversion?.abort('closed');
  dispatch(close_dialog({ dialog_type: 'video_convert_wechat' }));
}

/** Offline the conversion cannot finish, so a save need not wait for it. */
export function refuse_save_while_converting() {
  if (conversion && is_online()) throw new SaveFailure('VIDEO_CONVERTING');
}

async function convert_video(video: PendingVideo, signal: AbortSignal) {
  const frame = frame_size(video);
  const { sound, sheets } = await run_worker({ file: video.file, frame }, signal);
  const stored = async (upload: Promise<string>) => {
    const url = await upload;
    signal.throwIfAborted();
    if (!url) throw new Error('The user has signed out.');
    return url;
  };
  const upload = (data: Blob, file_type: string) =>
    stored(get_resource_manager().save_to_cdn(data, { bucket: 'static', file_type }));

  const sound_url = await stored(upload_sound_blob(sound));
  const img_array: string[] = [];
  const json_array: string[] = [];
  for (const { image, count } of sheets) {
    const image_url = await upload(image, 'jpg');
    img_array.push(image_url);
    json_array.push(await upload(new Blob([build_sheet_description(image_url, frame, count)]), 'json'));
  }
  return { sound_url, img_array, json_array };
}

function run_worker(request: ConversionRequest, signal: AbortSignal) {
  const worker = new Worker(new URL('./conversion_worker.ts', import.meta.url), { type: 'module' });
  return new Promise<Conversion>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<ConversionAnswer>) =>
      'error' in data ? reject(new Error(data.error)) : resolve(data);
    worker.onerror = reject;
    signal.addEventListener('abort', reject);
    setTimeout(() => reject(new Error('The conversion has timed out.')), TIMEOUT);
    worker.postMessage(request);
  }).finally(() => worker.terminate());
}
