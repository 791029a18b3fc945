/*
 * Ties together everything one opening of the material dialog needs: a store, and the list,
 * choice, group and transfer controllers that all work on that store. `on_load` stops sounds, then
 * fills the list, the user's data and the mall's categories side by side. Choices gather in the
 * store until `handle_chosen_confirm` hands them to the paint editor as frame URLs or to the
 * project as materials. Confirming and cancelling both end in `close`, which takes effect only
 * once.
 */
import { has_user } from '#app/ask_to_sign_in.ts';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { is_online } from '#app/http/check_online.ts';
import {
  report_library_action,
  report_material_add,
  report_material_button_click,
  start_material_window_timer,
} from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { selected_place } from '#document/entities/place.ts';
import { action_set_material_data } from '#features/painter/painter_state.ts';
import { action_set_play_state } from '#features/sounds/audio_state.ts';
import { AudioPlayer } from '#features/sounds/playback/audio_player.ts';
import { add_materials_to_project } from '../add_materials.ts';
import { has_lesson_materials, is_in_class } from '../api/library_api.ts';
import { fetch_category_properties, fetch_gold, fetch_material_categories } from '../api/mall_api.ts';
import { is_signed_in } from '../api/material_request.ts';
import { action_set_material_mode, LibraryCategory, LibraryTab, MaterialDialogMode } from '../material_dialog_state.ts';
import { is_placeholder } from '../material_item.ts';
import { category_report_names, type MallCategory } from '../material_library.ts';
import { show_material_toast } from '../material_toast.ts';
import { create_dialog_store, is_mall, type SubDialog } from './dialog_store.ts';
import { create_group_controller } from './group_controller.ts';
import { chosen_frames, create_material_choice } from './material_choice.ts';
import { create_material_list } from './material_list.ts';
import { create_material_transfers } from './material_transfers.ts';

export type FrameType = 'single' | 'multi';

/** The ids of the mall's categories of sounds. */
const SOUND_CATEGORIES = ['21', '22'];

/**
 * A category that brings its own `subsets` is kept as it is; the others cost one more request
 * each. A failed one gives empty properties instead of rejecting, so it does not spoil the
 * `Promise.all` over all categories.
 */
const with_filters = async (category: MallCategory) =>
  category.subsets ? category : { ...category, properties: await fetch_category_properties(category.id) };

/** One opening of the material dialog, for whoever has set `material_dialog_state`. It knows nothing of the page. */
export function create_dialog_session() {
  // Read once, at the opening. `close` sets the mode back in the app store, but this session keeps
  // the values it started with.
  const { default_category, is_open_from_sidebar, confirm_cb, mode } = app_store.get_state().material_dialog_state;
  const is_painter = mode === MaterialDialogMode.painter;
  // A co-editor may delete it while the user chooses.
  const { entity } = selected_place();
  // The order matters: the choice needs the list's `count_choice`, and the group and transfer
  // controllers need both the list and the choice.
  const store = create_dialog_store(default_category, is_painter);
  const list = create_material_list(store);
  const choice = create_material_choice(store, list.count_choice);
  const group_controller = create_group_controller(store, list, choice);
  const transfers = create_material_transfers(store, list, choice);
  let is_closed = false;

  async function set_lesson_info() {
    // The checks run from cheap to costly, so the paint editor and signed-out users send no
    // request and get false.
    const is_have_lesson = !is_painter && is_signed_in() && (await has_lesson_materials());
    store.set({ is_have_lesson });
    // The flag is stored before this second request, so the lesson entry need not wait for it.
    // Only a user who is in class right now is moved to the lesson list.
    if (is_have_lesson && (await is_in_class())) await list.choose_category(LibraryCategory.LESSON, LibraryTab.LIBRARY);
  }

  async function reset_user_info() {
    if (is_desktop_offline_mode()) return;
    // Wrapped in a function so that the coins, lessons and groups load at the same time and none
    // waits for another.
    const set_gold = async () => store.set({ gold: await fetch_gold() });
    await Promise.all([set_gold(), set_lesson_info(), group_controller.set_group_list()]);
  }

  async function init_mall_category() {
    if (!app_store.get_state().common_state.ui_cfg?.material_mall || !is_online()) return;
    const offered = (await fetch_material_categories()).filter(
      ({ id }) => !is_painter || !SOUND_CATEGORIES.includes(id),
    );
    // Stored at first without the fetched properties, so the categories can be shown while
    // `with_filters` is still asking for them. The second `set` below replaces them with the
    // complete ones.
    store.set({ mall_category: offered });
    // Until now the mall's first entry was that of the themes.
    if (is_mall(store.get())) void list.choose_category(0);
    store.set({ mall_category: await Promise.all(offered.map(with_filters)) });
  }

  // The guard keeps a second call, such as a cancel after a confirm, from dispatching and
  // reporting the end of the dialog twice.
  function close(is_confirmed = false) {
    if (is_closed) return;
    is_closed = true;
    app_store.dispatch(close_dialog({ dialog_type: 'new_material' }));
    app_store.dispatch(action_set_material_mode({ mode: MaterialDialogMode.tavlon }));
    // A cancelled dialog reports no added materials, whatever was chosen. `force_add` marks those
    // that took the place of a loading placeholder.
    const added = is_confirmed ? store.get().chosen_items : [];
    report_material_add(transfers.count_started(), added.filter((item) => item.force_add).length);
    report_library_action('leave', added.length);
    list.leave();
  }

  return {
    store,
    list,
    choice,
    group_controller,
    transfers,
    // Passes no argument on, so an event handed to `cancel` cannot be taken for `is_confirmed`.
    cancel: () => close(),

    async on_load() {
      AudioPlayer.stop();
      // Stopping the player is not enough for the app store, where each sound has its own playing
      // flag to be cleared.
      for (const audio_id of Object.keys(app_store.get_state().audio_state))
        app_store.dispatch(action_set_play_state({ audio_id, is_playing: false }));
      const opener = is_open_from_sidebar ? `侧边栏-${category_report_names[default_category]}` : '底边栏-添加';
      report_material_button_click(`${opener}-打开素材库`);
      report_library_action('enter');
      await Promise.all([list.reset_content(), reset_user_info(), init_mall_category()]);
    },

    // Gold, lessons and groups depend on the user, and the mall's contents are refreshed along
    // with them.
    on_sign_in_change: () => Promise.all([reset_user_info(), list.refresh_mall_contents()]),

    /** All but the frame picker are about the user's own groups. */
    async show_subdialog(shown_dialog: SubDialog) {
      // The frame picker does not pass this check when `choose_item` opens it, since that writes
      // `shown_dialog` to the store directly.
      if (!(await has_user())) return;
      if (shown_dialog.name === 'collect' || shown_dialog.name === 'upload') start_material_window_timer();
      store.set({ shown_dialog, current_audio: undefined });
    },

    handle_chosen_confirm(frame_type: FrameType = 'single') {
      const state = store.get();
      // A placeholder has no finished material behind it yet, so confirming is refused and the
      // dialog stays open with its choice.
      if (state.chosen_items.some(is_placeholder))
        return show_material_toast('material_dialog/toast/still_loading', 'notice');
      if (is_painter) {
        const urls = chosen_frames(state).map(({ url }) => url);
        app_store.dispatch(action_set_material_data({ material_data: { urls, frame_type, timestamp: Date.now() } }));
      } else {
        // The place is read afresh, but its entity is the one selected when the dialog opened, so
        // a selection changed since then does not redirect the materials.
        const place = { ...selected_place(), entity };
        // Not awaited: the dialog closes at once while the materials are still being added.
        void add_materials_to_project(state.chosen_items, is_open_from_sidebar, place, confirm_cb);
      }
      close(true);
    },
  };
}

export type DialogSession = ReturnType<typeof create_dialog_session>;
