import { embed_api } from '#app/embed/embed_api.ts';
import { app_events } from '#app/events/app_events.ts';
import { was_told } from '#app/http/told_errors.ts';
import { capture_exception } from '#app/reports/error_tracker.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import { action_show_loader } from '#app/store/loader_state.ts';
import { is_in_iframe } from '#app/url/url_params.ts';
import { create_pause } from '#app/utils/create_pause.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { LoadErrorCode } from '#document/load_error_code.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import { next_saved_copy, reset_project_info } from '#document/project_info.ts';
import type { ProjectOrigin } from '#document/project_origin.ts';
import { get_blank_project_tpx } from '#document/templates/blank_project.ts';
import { get_new_project_tpx } from '#document/templates/new_project.ts';
import { ask, type Question } from './ask.ts';
import { check_tpx } from './check_tpx.ts';
import { LoadError, load_error_code } from './load_error.ts';
import { has_open_project, tell_load_error } from './load_failure.ts';
import { end_load } from './load_success.ts';
import { open_tpx } from './open_tpx.ts';
import { prepare_tpx } from './prepare_tpx.ts';
import { find_by_code, find_work, origin_of, type ProjectSource, read_document } from './project_source.ts';
import { running_loads } from './running_loads.ts';
import { ask_about_version } from './version_questions.ts';

const show_loader = (is_show: boolean) => app_store.dispatch(action_show_loader({ is_show, type: 'loading_project' }));

/** Why a load was aborted: the user has given it up, or has asked for another. */
class Cancelled extends LoadError {
  constructor() {
    super(LoadErrorCode.USER_CANCEL_ERROR);
  }
}
class GivenUp extends Cancelled {}
class Superseded extends Cancelled {}

/** The user waits no longer. */
export function cancel_load() {
  running_loads.preparing?.abort(new GivenUp());
  running_loads.replacing?.abort(new GivenUp());
}

/** Puts a document in the place of the open project. */
async function replace_project(tpx_json: unknown, origin: ProjectOrigin, load: AbortController) {
  const tpx = check_tpx(tpx_json);
  // Of a package nothing would show, and the next save would replace its file.
  if ('entity' in tpx.theatre) throw new LoadError(LoadErrorCode.LOAD_LOCAL_PROJECT_ERROR);
  const wanted = await ask_about_version(tpx, origin, load.signal);
  load.signal.throwIfAborted();
  if (!wanted) return give_up_load();
  // Co-editors hold the same document.
  const pause = create_pause(load.signal);
  const prepared = wanted.is_shared ? { tpx: tpx as ProjectDocument, notices: [] } : await prepare_tpx(tpx, pause);
  await pause();
  running_loads.replacing?.abort(new Superseded());
  running_loads.replacing = load;
  running_loads.preparing = undefined;
  try {
    await open_tpx(prepared.tpx, wanted, load.signal);
  } catch (error) {
    if (load.signal.reason instanceof Superseded) throw error;
    running_loads.replacing = undefined;
    reset_project_info();
    app_events.emit('load_tpx_error', load_error_code(error));
    throw error;
  }
  running_loads.replacing = undefined;
  end_load(wanted, prepared.notices);
  return true;
}

/** A refused join leaves it to the user how to go on. */
async function open_shared_work(id: string, origin: ProjectOrigin, signal: AbortSignal) {
  const is_open = await editor_parts.join_work(id, origin, signal);
  // By another project, or by the load of the work's own document: the loader is theirs.
  if (signal.reason instanceof Superseded) return is_open;
  signal.throwIfAborted();
  embed_api.load_end({ status: is_open ? 'success' : 'error' });
  if (!running_loads.replacing) show_loader(false);
  return is_open;
}

/** Goes on with the project that is open, or that another load is about to open; without one the user gets a new one. */
async function give_up_load(is_by_user = false) {
  embed_api.load_end({ status: 'error' });
  if (!running_loads.replacing && has_open_project()) show_loader(false);
  else if (!running_loads.replacing)
    await open_project({ tpx_json: is_by_user || is_in_iframe() ? get_blank_project_tpx() : get_new_project_tpx() });
  return false;
}

const about_saved_copy: Question<boolean> = {
  tip: 'open_project_error/open_next_dialog',
  left: ['open_project_error/cancel', false],
  right: ['open_project_error/confirm', true],
};

/**
 * Says why a project did not open. Of a cloud work the saved copies are tried, the newest first: one when the user wants
 * it, then the others at once. Tells whether one has opened.
 */
async function end_failed_load(error: unknown, origin: ProjectOrigin, signal: AbortSignal): Promise<boolean> {
  if (error instanceof GivenUp) return give_up_load(true);
  if (was_told(error)) return give_up_load();
  const err_code = load_error_code(error);
  console.error(error);
  capture_exception({ key: 'LOAD_TPX_FAIL', error, err_code });
  report_runtime_log(err_code, error);
  const copy = err_code === LoadErrorCode.SYSTEM_THEATRE_ERROR && origin.info && next_saved_copy(origin.info);
  if (!copy) await tell_load_error(error, origin);
  else if (copy.url_index > 1 || (await ask(about_saved_copy, signal)))
    return open_project({ url: copy.project_url ?? '', origin: { ...origin, info: copy, is_shared: false } });
  return signal.reason instanceof Superseded ? false : give_up_load();
}

async function load_project(source: ProjectSource, load: AbortController): Promise<boolean> {
  let origin: ProjectOrigin = {};
  try {
    if ('id' in source) {
      origin = await unless_aborted(load.signal, find_work(source));
      if (origin.info?.is_coll_work) return await open_shared_work(source.id, origin, load.signal);
      source = { url: origin.info?.project_url ?? '', origin };
    } else if ('code' in source) source = await unless_aborted(load.signal, find_by_code(source));
    origin = origin_of(source);
    const tpx_json = await unless_aborted(load.signal, read_document(source, load.signal));
    return await replace_project(tpx_json, origin, load);
  } catch (error) {
    if (load.signal.reason instanceof Superseded) return false;
    // A later load also ends the questions that follow.
    running_loads.preparing ??= load;
    return await end_failed_load(error, origin, load.signal);
  } finally {
    if (running_loads.preparing === load) running_loads.preparing = undefined;
  }
}

/**
 * Opens a project, and tells whether it has taken the place of the open one. If not, the user knows why; the open project
 * is still there then, or a new one. Everything is checked, and every question asked, before anything is replaced.
 */
export function open_project(source: ProjectSource): Promise<boolean> {
  running_loads.preparing?.abort(new Superseded());
  const load = new AbortController();
  running_loads.preparing = load;
  show_loader(true);
  return load_project(source, load);
}
