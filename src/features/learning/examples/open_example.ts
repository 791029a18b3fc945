/*
 * Replaces the open project with a blank one or a sample. Both build a load request that carries
 * the new origin and hand it to `open`, which closes the dialog and dispatches the request only
 * from the callback of the unsaved-work question.
 */
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import type { Action } from '#app/store/actions.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { WorkSourceLabel } from '#document/project_document.ts';
import { get_blank_project_tpx } from '#document/templates/blank_project.ts';
import { action_fetch_tpx_by_url } from '#files/load/project_fetch_actions.ts';
import { action_load_tpx_json } from '#files/load/project_load_actions.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import { localise } from '../localised_text.ts';
import type { SampleRecord } from './sample_api.ts';

export const close_example_dialog = () => app_store.dispatch(close_dialog({ dialog_type: 'example' }));

/** The request carries the new project's origin, so the open one keeps its own if the user cancels. */
function open(request: Action) {
  // During a save nothing happens at all, and the dialog stays open.
  if (is_save_running()) return;
  close_example_dialog();
  after_unsaved_question(() => app_store.dispatch(request));
}

export function open_blank_project() {
  const origin = { sample_id: '', work_source: { work_source_label: WorkSourceLabel.ORIGIN } };
  open(action_load_tpx_json({ tpx_json: get_blank_project_tpx(), origin }));
}

export function open_sample({ id, tpx_url }: SampleRecord) {
  const url = localise(tpx_url);
  if (!is_desktop_offline_mode() && !/^(https?:)?\/\/./i.test(url)) {
    app_store.dispatch(show_toast({ content: 'example_dialog/incorrect_url', type: 'notice' }));
    return;
  }
  const origin = { sample_id: id, work_source: { work_source_label: WorkSourceLabel.SAMPLE } };
  open(action_fetch_tpx_by_url({ url, origin }));
}
