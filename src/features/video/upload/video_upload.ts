import { v4 as new_id } from 'uuid';
import { has_user } from '#app/ask_to_sign_in.ts';
import { app_events } from '#app/events/app_events.ts';
import { is_online } from '#app/http/check_online.ts';
import { get_intl } from '#app/i18n/intl.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { remove_toast, show_toast, update_toast } from '#app/store/toast_state.ts';
import { choose_files } from '#app/utils/choose_files.ts';
import { CANCEL_MESSAGE } from '#assets/resources/cdn_upload_constants.ts';
import { get_resource_manager } from '#assets/resources/resource_manager.ts';
import { note_addition } from '#document/additions.ts';
import { open_project_signal } from '#document/project_info.ts';
import { publish_resources } from '#document/publish_resources.ts';
import { action_set_video_uploading } from '#document/theatre/theatre_actions.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';
import { offer_conversion } from '../convert/video_converter.ts';
import { show_video_notice } from '../video_notice.ts';
import { add_video_to_project, get_project_video } from '../video_resources.ts';
import { cancel_video_upload, start_video_upload } from './running_upload.ts';
import { default_video_name, probe_video, type VideoRefusal } from './video_file.ts';

const { dispatch } = app_store;
const has_room = () => !app_store.get_state().theatre_state.video_is_uploading && !get_project_video();

/** Asks for a file and makes it the project's clip. `on_added` gets its id once blocks can name it. */
export async function upload_video(on_added?: (video_id: string) => void) {
  if (!(await has_user())) return;
  if (!has_room()) show_video_notice('can_only_add_one', 'error');
  else choose_files('.mp4', ([file]) => file && note_addition(add_video_file(file, on_added)), false);
}

async function add_video_file(file: File, on_added?: (video_id: string) => void) {
  if (!is_online()) return void dispatch(show_toast({ content: 'bad_network_notice', type: 'error' }));
  const probe = await probe_video(file);
  if (typeof probe === 'string') return tell_refusal(probe);
  if (!has_room()) return show_video_notice('upload/upload_file_amount_limit', 'error');
  const project = open_project_signal();
  const url = await upload_video_file(file);
  if (!url) return;
  await publish_resources([{ url }]);
  if (project.aborted) return;
  // A co-editor's clip that has come meanwhile would be replaced.
  if (!has_room()) return show_video_notice('upload/upload_file_amount_limit', 'error');

  const default_name = get_intl().formatMessage({ id: 'video/video_panel/upload/default_name' });
  const { width, height } = probe;
  const video_id = new_id();
  app_events.on('add_video_done', function on_done(added_id) {
    if (added_id !== video_id) return;
    app_events.off('add_video_done', on_done);
    on_added?.(video_id);
    void offer_conversion({ file, video_id, ...probe });
  });
  add_video_to_project(file, { id: video_id, name: default_video_name(file.name, default_name), url, width, height });
}

function tell_refusal(refusal: VideoRefusal) {
  if (refusal !== 'coding_error') return show_video_notice(`upload/${refusal}`, 'error');
  const message = 'video/video_panel/upload_coding_error';
  dispatch(show_snackbar({ type: 'common', title: `${message}_title`, content: `${message}_content` }));
}

/** Gives the URL, or nothing after it has told the user why not. */
async function upload_video_file(file: File) {
  const id = new_id();
  const cancel = () => {
    report_click('视频-取消上传');
    cancel_video_upload();
  };
  const btn = { text: 'video/video_panel/cancel_upload', on_click: cancel };
  dispatch(action_set_video_uploading({ video_is_uploading: true }));
  dispatch(show_toast({ id, content: 'video/video_panel/uploading', type: 'progress', timeout: false, btn }));
  try {
    const url = await get_resource_manager().save_to_cdn(file, {
      bucket: 'static',
      file_type: file.type,
      signal: AbortSignal.any([start_video_upload(), open_project_signal()]),
      on_upload_progress({ progress = 0 }) {
        if (is_online()) dispatch(update_toast({ id, progress: Math.round(progress * 100) }));
        else cancel_video_upload();
      },
    });
    if (!url) throw new Error('The user has signed out.');
    show_video_notice('uploaded', 'success');
    return url;
  } catch (error) {
    const is_cancelled = is_online() && error instanceof Error && error.message === CANCEL_MESSAGE;
    if (is_cancelled) show_video_notice('upload/cancel_upload_file_notice', 'notice');
    else show_video_notice('video_upload_error', 'error');
    return undefined;
  } finally {
    dispatch(remove_toast(id));
    dispatch(close_dialog({ dialog_type: 'video_upload' }));
    dispatch(action_set_video_uploading({ video_is_uploading: false }));
  }
}
