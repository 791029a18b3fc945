import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { open_project } from '#files/load/open_project.ts';
import { ask_how_to_open } from '#files/load/version_questions.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import type { WorkListItem } from './work_list_api.ts';

/** Of a work of the editor before this one the user is asked first. */
async function open({ id, version }: WorkListItem, then_publish: boolean) {
  const open_as = version ? undefined : await ask_how_to_open();
  if (!version && !open_as) return;
  const is_open = await open_project({ id: String(id), open_as });
  if (is_open && then_publish && version) editor_parts.publish(true);
}

/** Closes the list's dialog and opens one of its works. The open project stays as it is until the work replaces it. */
export function open_work(dialog_type: string, work: WorkListItem, then_publish = false) {
  if (is_save_running()) return;
  app_store.dispatch(close_dialog({ dialog_type }));
  after_unsaved_question(() => void open(work, then_publish));
}
