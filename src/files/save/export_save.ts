import { get_fs_helper, get_ipc_renderer, is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { list_names } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { download_json_file } from '#app/utils/files.ts';
import { generate_tpx } from '#document/builders/generate_tpx.ts';
import { map_values } from '#document/builders/map_values.ts';
import { copy_name } from '#document/naming/copy_name.ts';
import { open_project_signal } from '#document/project_info.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { RunType } from '#runtime/control/run_state.ts';
import { sync_timer_widget } from '#stage/panel/timer_widget_sync.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { is_project_loading } from '../load/running_loads.ts';
import { ask_about_changed_file } from './changed_file_question.ts';
import { take_back_failure } from './failure_notices.ts';
import { get_save_mark, is_unchanged_since, type SaveMark, set_saved_mark } from './saved_mark.ts';
import { names_of_missing, with_resource_data } from './saved_resources.ts';
import { uses_cloud } from './uses_cloud.ts';

/** A running program decides itself whether its timer shows. */
export function bring_timer_in_line() {
  if (app_store.get_state().run_state.run_state === RunType.stop) sync_timer_widget(false);
}

/** A file holds a model's table in the place of the URL that the cloud would give it. */
function with_table_as_url(model: unknown) {
  const { data_state, ...saved } = model as { data_state?: { data: unknown } };
  if (!data_state) return saved;
  return { ...saved, data_url: `data:application/json,${encodeURIComponent(JSON.stringify(data_state.data))}` };
}

async function build_file() {
  const tpx = await with_resource_data(generate_tpx());
  const content = JSON.stringify({ ...tpx, ai_lab: map_values(tpx.ai_lab, with_table_as_url) });
  return { content, missing: names_of_missing(tpx) };
}

/** The file that the open project was read from or written to, if it is still there and of the present format. */
export function get_remembered_file() {
  const files = get_fs_helper();
  const path = files?.get_path();
  return path && /\.tpx4$/i.test(path) && files?.exists(path) ? path : undefined;
}

const name_of = (path: string) => path.split(/[/\\]/).at(-1) ?? '';

/** Gives the path of the file that was written; nothing when the user has chosen none. */
async function write_on_desktop(path: string | undefined, name: string, content: string, is_quiet: boolean) {
  const files = get_fs_helper();
  const is_changed = path && files?.has_changed(path);
  const choice = is_changed ? await (is_quiet ? 'cancel' : ask_about_changed_file(name_of(path))) : 'replace';
  if (choice === 'cancel') return undefined;
  if (path && choice === 'replace') {
    try {
      files?.write_file(path, content);
      return path;
    } catch (error) {
      if (is_quiet) throw error;
      // It is protected, or its disk is full: the project goes to another place.
      console.error(error);
      const content_value = { location: name_of(path) };
      app_store.dispatch(show_toast({ content: 'project/client/cannot_write_file', content_value, type: 'notice' }));
    }
  }
  const answer = await get_ipc_renderer()?.invoke('download', {
    name: choice === 'save_as' ? copy_name(name) : name,
    content,
  });
  return answer?.canceled ? undefined : answer?.filePath;
}

function write_in_browser(name: string, content: string) {
  const file = `${name}.tpx4`;
  if (download_json_file(file, content)) return file;
  app_store.dispatch(show_toast({ content: 'browser_not_support' }));
  return undefined;
}

/** Of the project as its file has it. */
let file_mark: SaveMark;

/** Whether the open project's file has all of it, whatever the cloud has. Somebody else may have written the file since. */
export function is_in_file() {
  const path = get_remembered_file();
  return path !== undefined && !get_fs_helper()?.has_changed(path) && is_unchanged_since(file_mark);
}

/** The open project lies in that file now. */
function note_save(path: string, mark: SaveMark, resave: boolean) {
  file_mark = mark;
  if (is_desktop_app()) get_fs_helper()?.set_path(path);
  if (is_desktop_app() && resave) app_store.dispatch(action_set_project_state({ offline_timestamp: Date.now() }));
  // Who has an account is safe only when the cloud has the project.
  if (!uses_cloud()) set_saved_mark(mark);
}

async function save(resave: boolean, with_toast: boolean, is_quiet = false) {
  // While a project is being built, it has not all its images yet.
  if (is_project_loading()) return false;
  if (!is_quiet) take_back_failure();
  try {
    bring_timer_in_line();
    const [project, mark] = [open_project_signal(), get_save_mark()];
    const { work_name } = app_store.get_state().project_state;
    const path = resave ? get_remembered_file() : undefined;
    const { content, missing } = await build_file();
    const written = is_desktop_app()
      ? await write_on_desktop(path, work_name, content, is_quiet)
      : write_in_browser(work_name, content);
    if (!written) return false;
    // Another project may have been opened meanwhile.
    if (!project.aborted) note_save(written, mark, resave);
    if (is_desktop_app() && (with_toast || !resave)) {
      const content_value = { location: name_of(written) };
      app_store.dispatch(
        show_toast({ content: 'project/client/success_save_to_local', content_value, type: 'success' }),
      );
    }
    if (missing.length > 0) {
      const content_value = { names: list_names(missing) };
      app_store.dispatch(show_toast({ content: 'project/client/missing_in_file', content_value, type: 'notice' }));
    }
    return true;
  } catch (error) {
    console.error('The project could not be saved', error);
    show_error_toast('project/client/failed_save_to_local');
    return false;
  }
}

let last_save: Promise<boolean> = Promise.resolve(true);
let is_busy = false;

/**
 * Saves the project to a file of this computer and tells whether it was written. With `resave` the desktop application
 * writes over the file that it remembers, else the user chooses one. Saves wait for each other, so that the latest
 * content is written last.
 */
export function export_save(resave = false, with_toast = true): Promise<boolean> {
  return enqueue(() => save(resave, with_toast));
}

function enqueue(next: () => Promise<boolean>) {
  const project = open_project_signal();
  // Whoever has opened another project meanwhile has not asked to save that.
  const own = last_save
    .then(() => !project.aborted && next())
    .finally(() => {
      if (last_save === own) is_busy = false;
    });
  is_busy = true;
  last_save = own;
  return own;
}

/**
 * Saves over the remembered file unasked. Leaves it alone when somebody else has changed it, and while the user is asked
 * about another save: with nobody at the computer, questions would pile up, and the cloud would wait for the answers.
 */
export const save_quietly = async (with_toast = true) =>
  !is_busy && get_remembered_file() !== undefined && enqueue(() => save(true, with_toast, true));
