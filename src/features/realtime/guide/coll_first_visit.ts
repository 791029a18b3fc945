/*
 * Decides whether the co-editing guide is offered to a user, and keeps in page storage the mark
 * that ends such offers. Offering does not write that mark; mark_coll_visited does so separately,
 * so a guide that was opened but never ended can be offered again.
 */
import { app_store } from '#app/store/app_store.ts';
import { set_coll_guide_state } from '#app/store/coll_guide_state.ts';
import { THEMES } from '#app/themes/themes.ts';
import { get_iframe_platform, has_course_or_guide, is_in_iframe } from '#app/url/url_params.ts';
import { page_storage } from '#app/utils/page_storage.ts';
import { show_theme } from '#stage/show_theme.ts';

const VISITED = 'had_coll_visited';

export const mark_coll_visited = () => page_storage.set(VISITED, 'true');

/**
 * Being in an iframe does not rule the guide out by itself: the iframe must also name a platform.
 */
const should_show_coll_guide = () =>
  app_store.get_state().common_state.ui_cfg?.allow_coll_work &&
  !has_course_or_guide() &&
  !(is_in_iframe() && get_iframe_platform()) &&
  page_storage.get(VISITED) !== 'true';

/** For somebody who has signed in to follow an invite, and has never seen the guide. */
export function offer_coll_guide() {
  if (!should_show_coll_guide()) return;
  show_theme(THEMES.BLUE, true);
  app_store.dispatch(set_coll_guide_state({ show_coll_guide: true }));
}
