import { is_application_version_supported, is_tpx_version_too_new } from '#document/project_info.ts';
import { ask } from '../question.ts';
import type { StoredTpx } from './check_tpx.ts';

/** A document of a newer editor opens only when the user wants it all the same. Tells whether to go on. */
export function* is_wanted_in_spite_of_version({ version, application_version }: StoredTpx) {
  if (version !== undefined && is_tpx_version_too_new(version)) {
    return yield* ask({
      title: 'tpx_dialog/tpx_version_higher',
      tip: 'tpx_dialog/tpx_version_higher_tips',
      left: ['tpx_dialog/cancel', false],
      right: ['tpx_dialog/open', true],
    });
  }
  if (!application_version || is_application_version_supported(application_version)) return true;
  return yield* ask({
    title: 'tpx_dialog/application_version_too_low_header',
    tip: 'tpx_dialog/application_version_too_low_detail_TAVLON',
    left: ['tpx_dialog/continue', true],
    right: ['tpx_dialog/cancel', false],
  });
}
