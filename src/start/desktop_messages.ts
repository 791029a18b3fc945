import { get_ipc_renderer } from '#app/desktop/desktop_bridge.ts';
import { finish_typing } from '#app/utils/finish_typing.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import { has_more_to_lose, is_unsave_tpx } from '#files/save/saved_mark.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { close_all_dialogs } from '#ui_kit/dialogs/close_all_dialogs.ts';
import { after_draft_question } from '#ui_kit/dialogs/draft_question.ts';
import { has_draft } from '#ui_kit/drafts.ts';
import { add_package_file, is_package_path, open_project_file } from './desktop_files.ts';

/** Lets the user see that the project has been saved. */
const QUIT_PAUSE = 1000;

/** While the editor starts, the project that the user has opened last. Without a value projects are opened as they come. */
let startup_file: string | undefined;

/** Gives the project to begin with, if there is one. */
export function take_startup_file() {
  const path = startup_file;
  startup_file = undefined;
  return path;
}

function replace_project(path: string) {
  // The user has just given it up.
  if (has_draft()) close_all_dialogs();
  get_stage_facade().hide_editor();
  stop_if_running();
  finish_typing();
  after_unsaved_question(() => open_project_file(path));
}

function open_file(path: string) {
  if (is_package_path(path)) void add_package_file(path);
  else if (startup_file !== undefined) startup_file = path;
  else after_draft_question(() => replace_project(path));
}

/** Answers the main process, if there is one. */
export function listen_to_desktop() {
  startup_file = '';
  const ipc = get_ipc_renderer();
  ipc?.on('open-file', open_file);
  const quit = () => ipc?.send('app-quit');
  const quit_safely = () => {
    finish_typing();
    if (!is_unsave_tpx()) return quit();
    close_all_dialogs();
    after_unsaved_question(() => {
      const answered_for = project_doc_adapter.getDoc();
      // Whoever has gone on with the project is asked again.
      const has_gone_on = () => project_doc_adapter.getDoc() !== answered_for && has_more_to_lose();
      setTimeout(() => (has_gone_on() ? quit_safely() : quit()), QUIT_PAUSE);
    });
  };
  ipc?.on('close-window', () => after_draft_question(quit_safely));
}
