import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { get_iframe_platform, has_course_or_guide, is_in_iframe } from '#app/url/url_params.ts';
import { is_history_preview } from '#features/cloud/history/history_page_bridge.ts';
import { is_first_visit } from '#features/learning/tutorial/start_tutorial.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { should_show_festival } from './festival_showings.ts';
import { action_set_show_festival } from './festival_state.ts';

const is_embedded = () => is_in_iframe() && Boolean(get_iframe_platform());

const load_dialogs = () => import('./promotion_dialogs.tsx');

export function install_promotions() {
  dialogs.add({
    orlin_promotion: { load: async () => (await load_dialogs()).OrlinPromotionDialogComponent },
    qq_group_promotion: { load: async () => (await load_dialogs()).QqGroupPromotionDialogComponent },
  });
  let has_project = false;
  // The tutorial marks the visit once the first project is open.
  const is_new_here = is_first_visit();
  app_events.once('load_tpx_success', () => {
    has_project = true;
    const is_busy = is_new_here || has_course_or_guide() || is_embedded();
    app_store.dispatch(action_set_show_festival(!is_busy && should_show_festival()));
  });
  overlays.add({
    operation_popup: {
      place: 'workspace',
      is_shown: ({ common_state, header_state }) =>
        has_project &&
        common_state.ui_cfg?.operation_entry === true &&
        header_state.operation_data.workspace_act.cover_url.length > 0 &&
        !is_history_preview(),
      load: async () => (await import('./operation_popup.tsx')).OperationPopup,
    },
    festival: {
      place: 'page',
      is_shown: ({ festival_state }) => festival_state.show,
      close: () => app_store.dispatch(action_set_show_festival(false)),
      load: async () => (await import('./festival.tsx')).FestivalComponent,
    },
  });
}
