import { put } from 'typed-redux-saga';
import { is_application_version_supported, is_tpx_version_too_new } from '#document/project_info.ts';
import { set_open_v3_dialog } from '../dialogs/open_v3_dialog_state.ts';
import { ask, show_until_closed } from '../question.ts';
import type { StoredTpx } from './check_tpx.ts';
import { is_of_earlier_editor } from './prepare_tpx.ts';
import type { ProjectOrigin } from './project_origin.ts';

/** A work of the editor before this one is upgraded when it is opened, and can then not be opened there any more. */
function* ask_how_to_open() {
  let open_as: ProjectOrigin['open_as'];
  const choose = (choice: typeof open_as) => () => {
    open_as = choice;
  };
  yield* put(set_open_v3_dialog({ open_callback: choose('direct_open'), new_copy_callback: choose('copy') }));
  yield* show_until_closed('open_v3');
  return open_as;
}

/** Asks once if a newer editor wrote any of the files. Tells whether to go on. */
export function* ask_about_application_versions(versions: unknown[]) {
  const is_supported = (version: unknown) =>
    typeof version !== 'string' || !version || is_application_version_supported(version);
  if (versions.every(is_supported)) return true;
  return yield* ask({
    title: 'tpx_dialog/application_version_too_low_header',
    tip: 'tpx_dialog/application_version_too_low_detail_TAVLON',
    left: ['tpx_dialog/continue', true],
    right: ['tpx_dialog/cancel', false],
  });
}

/**
 * Asks what has to be asked of a document of another version. Gives where the project comes from, with the answer;
 * nothing when the user does not want to open it.
 */
export function* ask_about_version(tpx: StoredTpx, origin: ProjectOrigin) {
  const { version, application_version } = tpx;
  if (version && is_tpx_version_too_new(version)) {
    const is_wanted = yield* ask({
      title: 'tpx_dialog/tpx_version_higher',
      tip: 'tpx_dialog/tpx_version_higher_tips',
      left: ['tpx_dialog/cancel', false],
      right: ['tpx_dialog/open', true],
    });
    return is_wanted ? origin : undefined;
  }
  let { open_as } = origin;
  if (is_of_earlier_editor(version) && origin.info?.project_id && !open_as) {
    open_as = yield* ask_how_to_open();
    if (!open_as) return undefined;
  }
  const is_wanted = yield* ask_about_application_versions([application_version]);
  return is_wanted ? { ...origin, open_as } : undefined;
}
