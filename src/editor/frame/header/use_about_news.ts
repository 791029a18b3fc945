import { useEffect, useState } from 'react';
import { APPLICATION_VERSION } from '#app/config/application.ts';
import { fetch_update_info, is_newer_version } from '#app/config/updates.ts';
import { is_desktop_app, is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { page_storage } from '#app/utils/page_storage.ts';

const SEEN = 'clicked_about';
const ANNOUNCED = 'update_version';

/** Each newer version of the desktop application is news once, on the page that first hears of it. */
async function hear_of_new_version() {
  const { new_version } = await fetch_update_info();
  if (!is_newer_version(new_version, APPLICATION_VERSION)) return false;
  const announced = page_storage.get(ANNOUNCED);
  if (announced && !is_newer_version(new_version, announced)) return false;
  page_storage.set(ANNOUNCED, new_version);
  return true;
}

/** What the dialog about Tavlon tells is new until the user has opened it, and again with each newer version. */
export function useAboutNews() {
  const [is_new, set_is_new] = useState(() => page_storage.get(SEEN) === undefined);
  useEffect(() => {
    if (!is_desktop_app() || is_desktop_offline_mode()) return;
    hear_of_new_version().then(
      (is_news) => is_news && set_is_new(true),
      () => {}, // Without the news of it there is no newer version.
    );
  }, []);
  const open = () => {
    page_storage.set(SEEN, 'true');
    set_is_new(false);
    app_store.dispatch(show_dialog({ dialog_type: 'about' }));
  };
  return { has_news: is_new, open };
}
