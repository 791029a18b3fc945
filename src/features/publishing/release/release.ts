import { is_signed_out, with_user } from '#app/ask_to_sign_in.ts';
import { APPLICATION_VERSION } from '#app/config/application.ts';
import { get_client_config } from '#app/config/client_config.ts';
import { app_events } from '#app/events/app_events.ts';
import { was_told } from '#app/http/told_errors.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { hide_toast, remove_toast, show_toast } from '#app/store/toast_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { generate_tpx } from '#document/builders/generate_tpx.ts';
import { generate_tpxc } from '#document/builders/generate_tpxc.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { action_set_project_state, type ProjectState } from '#document/project_state.ts';
import { check_work_name } from '#features/cloud/cloud_work_api.ts';
import { set_saved_mark } from '#files/save/saved_mark.ts';
import { is_at_work } from '#runtime/control/run_control.ts';
import type { Framing } from '../cover/framing.ts';
import { upload_cover } from '../cover/upload_cover.ts';
import { prepare_upload } from '../prepare_upload.ts';
import { CoverSource, type PublishPayload, publish_work, recommend_work_invite } from '../publishing_api.ts';
import { CollContributionLabel } from './co_editors.tsx';
import { published_name, text_to_publish } from './release_choices.ts';
import { get_cover_info } from './release_cover.tsx';

const { dispatch } = app_store;

async function upload_cover_with_toast(image: Blob) {
  const id = 'uploading_cover';
  dispatch(remove_toast(id));
  dispatch(show_toast({ id, content: 'release_dialog/uploading_cover', type: 'loading', timeout: false }));
  try {
    return await upload_cover(image);
  } catch (error) {
    dispatch(show_toast({ content: 'upload_error/network_error', type: 'error', timeout: 2000 }));
    throw error;
  } finally {
    dispatch(hide_toast(id));
  }
}

/** Everything is read before the first wait: the dialog may be closed, and another project opened. */
async function upload_release(work_id: string, project: ProjectState, framing: Framing): Promise<PublishPayload> {
  const [upload_project, upload_compiled] = [prepare_upload(generate_tpx()), prepare_upload(generate_tpxc())];
  const co_editors = project.is_coll_work ? project.publish_coll_list : [];
  return with_user(async () => {
    const [name, { image, if_default_cover }] = await Promise.all([
      check_work_name(published_name(project), false),
      get_cover_info(project, framing),
    ]);
    return {
      work_id,
      name,
      description: text_to_publish(project, 'work_introduction'),
      operation: text_to_publish(project, 'operation_description'),
      labels: project.work_labels,
      cover_url: await upload_cover_with_toast(image),
      fork_enable: project.fork_enable,
      cover_type: CoverSource.screen_shot,
      version: APPLICATION_VERSION,
      user_labels: co_editors.map(({ id, label }) => ({ id, label: label ?? CollContributionLabel.Programme })),
      work_url: await upload_project(name),
      tpxc_url: await upload_compiled(name),
      if_default_cover,
    };
  });
}

function report_options({ labels, fork_enable }: PublishPayload) {
  if (labels.length > 0) report_click('发布-使用作品标签');
  for (const option of ['作品介绍', '操作说明', fork_enable ? '允许购买' : '不允许购买', '使用作品截图'])
    report_click(`发布-${option}`);
}

/** What the author has changed since it began, in the header or the next dialog, is for the next update. */
function note_release({ name, cover_url, if_default_cover }: PublishPayload, before: ProjectState) {
  const now = app_store.get_state().project_state;
  const published: Partial<ProjectState> = { release_work_name: '', cover_url, if_default_cover, release_choices: [] };
  for (const field of Object.keys(published) as (keyof ProjectState)[])
    if (now[field] !== before[field]) delete published[field];
  dispatch(action_set_project_state({ ...published, published_status: 1 }));
  // Another release that ran at the same time may have named the work, too.
  const is_renamed = now.work_name !== before.work_name && published_name(now) !== published_name(before);
  if (!is_renamed) project_doc_ops.project.set_project_name(name);
  // The service has the released name now, also in place of one that was saved meanwhile.
  else set_saved_mark(undefined);
}

/** Publishes the open work with the author's choices. Gives what was sent; after a failure, which is told, nothing. */
export async function release(work_id: string, framing: Framing) {
  const { project_state } = app_store.get_state();
  try {
    const payload = await upload_release(work_id, project_state, framing);
    await publish_work(payload);
    report_options(payload);
    recommend_work_invite(work_id);
    if (work_id === app_store.get_state().project_state.work_id) note_release(payload, project_state);
    app_events.emit('publish_success');
    return payload;
  } catch (error) {
    console.warn('The work could not be published', error);
    app_events.emit('publish_error');
    const would_not_sign_in = is_signed_out(error) && was_told(error);
    if (!would_not_sign_in)
      dispatch(show_toast({ content: 'release_dialog/release_project_fail', type: 'error', timeout: 2000 }));
    return undefined;
  }
}

/** The browser may refuse the window after a slow upload, and whoever plays by then is left to play. */
function open_community(work_id: string) {
  const url = `${get_client_config().community}/work/${work_id}?prevRouter=publish&published=true`;
  if (!is_at_work() && open_url(url)) return;
  const text = 'publish_dialog/app_open_community_player';
  const on_click = (close: () => void) => {
    close();
    open_url(url);
  };
  const content = 'publish_dialog/publish_success';
  dispatch(show_toast({ content, type: 'success', timeout: 10_000, btn: { text, on_click } }));
}

/** What follows a release in a browser. */
export function after_release({ work_id, tpxc_url }: PublishPayload) {
  const step = app_store.get_state().common_state.ui_cfg?.after_release_project;
  if (step === 'jump_to_community') {
    // After the notice has been seen.
    setTimeout(open_community, 1000, work_id);
  } else if (step === 'show_qr_code') {
    dispatch(action_set_project_state({ tpxc_url }));
    dispatch(show_dialog({ dialog_type: 'qrcode' }));
  }
}
