import { app_store } from '#app/store/app_store.ts';
import { close_dialog, show_dialog } from '#app/store/dialog_state.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { set_open_v3_dialog } from '#files/dialogs/open_v3_dialog_state.ts';
import { action_fetch_tpx_urls_by_id } from '#files/load/project_fetch_actions.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import { is_save_running } from '#files/save/unsaved_changes.ts';
import { load_project } from '../load_project.ts';
import type { WorkListItem } from './work_list_api.ts';

function ask_how_to_open(id: string) {
  const open = (open_as: 'direct_open' | 'copy') => () =>
    app_store.dispatch(action_fetch_tpx_urls_by_id({ id, open_as }));
  app_store.dispatch(set_open_v3_dialog({ open_callback: open('direct_open'), new_copy_callback: open('copy') }));
  app_store.dispatch(show_dialog({ dialog_type: 'open_v3' }));
}

async function open(id: string, then_publish: boolean) {
  const is_open = await load_project(action_fetch_tpx_urls_by_id({ id }), ({ project_id }) => project_id === id);
  if (is_open && then_publish) editor_parts.publish?.(true);
}

/** Closes the list's dialog and opens one of its works. The open project stays as it is until the work replaces it. */
export function open_work(dialog_type: string, { id, version }: WorkListItem, then_publish = false) {
  if (is_save_running()) return;
  app_store.dispatch(close_dialog({ dialog_type }));
  after_unsaved_question(() => (version ? open(String(id), then_publish) : ask_how_to_open(String(id))));
}
