import { APPLICATION_VERSION } from '#app/config/application.ts';
import { is_newer_version } from '#app/config/updates.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { is_in_iframe } from '#app/url/url_params.ts';
import { page_storage } from '#app/utils/page_storage.ts';

/** Holds the last version that needs no announcing. */
const MARKER = 'release_notes_version';

export const mark_release_notes_seen = () => page_storage.set(MARKER, APPLICATION_VERSION);

/** Once for each update; to somebody who is new, nothing is news. True when the notes are shown. */
export function offer_release_notes(): boolean {
  const seen = page_storage.get(MARKER);
  if (seen === undefined) mark_release_notes_seen();
  const is_news = seen !== undefined && is_newer_version(APPLICATION_VERSION, seen) && !is_in_iframe();
  if (is_news) app_store.dispatch(show_dialog({ dialog_type: 'release_notes' }));
  return is_news;
}
