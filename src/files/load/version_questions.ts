import { app_store } from '#app/store/app_store.ts';
import { show_until_closed } from '#app/store/show_until_closed.ts';
import { is_application_version_supported, is_tpx_version_too_new } from '#document/project_info.ts';
import type { ProjectOrigin } from '#document/project_origin.ts';
import { set_open_v3_dialog } from '../dialogs/open_v3_dialog_state.ts';
import { ask, type Question } from './ask.ts';
import type { StoredTpx } from './check_tpx.ts';
import { is_of_earlier_editor } from './prepare_tpx.ts';

/** A work of the editor before this one is upgraded when it is opened, and can then not be opened there any more. */
export async function ask_how_to_open(signal?: AbortSignal) {
  let open_as: ProjectOrigin['open_as'];
  const choose = (choice: typeof open_as) => () => {
    open_as = choice;
  };
  app_store.dispatch(set_open_v3_dialog({ open_callback: choose('direct_open'), new_copy_callback: choose('copy') }));
  await show_until_closed('open_v3', signal);
  return open_as;
}

const about_newer_application: Question<boolean> = {
  title: 'tpx_dialog/application_version_too_low_header',
  tip: 'tpx_dialog/application_version_too_low_detail_TAVLON',
  left: ['tpx_dialog/continue', true],
  right: ['tpx_dialog/cancel', false],
};

const about_newer_format: Question<boolean> = {
  title: 'tpx_dialog/tpx_version_higher',
  tip: 'tpx_dialog/tpx_version_higher_tips',
  left: ['tpx_dialog/cancel', false],
  right: ['tpx_dialog/open', true],
};

/** Asks once if a newer editor wrote any of the files. Tells whether to go on. */
export async function ask_about_application_versions(versions: unknown[], signal?: AbortSignal) {
  const is_supported = (version: unknown) =>
    typeof version !== 'string' || !version || is_application_version_supported(version);
  if (versions.every(is_supported)) return true;
  return ask(about_newer_application, signal);
}

/**
 * Asks what has to be asked of a document of another version. Gives where the project comes from, with the answer;
 * nothing when the user does not want to open it.
 */
export async function ask_about_version(tpx: StoredTpx, origin: ProjectOrigin, signal: AbortSignal) {
  const { version, application_version } = tpx;
  if (version && is_tpx_version_too_new(version)) return (await ask(about_newer_format, signal)) ? origin : undefined;
  let { open_as } = origin;
  if (is_of_earlier_editor(version) && origin.info?.project_id && !open_as) {
    open_as = await ask_how_to_open(signal);
    if (!open_as) return undefined;
  }
  const is_wanted = await ask_about_application_versions([application_version], signal);
  return is_wanted ? { ...origin, open_as } : undefined;
}
