import { app_events } from '#app/events/app_events.ts';
import { app_store } from '#app/store/app_store.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { overlays } from '#ui_kit/overlays.tsx';
import { watch_user_changes } from './account_session.ts';
import { tell_damaged_data } from './damaged_data.ts';
import { action_show_restore_history_page } from './restore_history_list_state.ts';
import { save_sagas } from './save/save_sagas.ts';
import { save_to_cloud } from './save/save_to_cloud.ts';
import { SavingProgressDialogComponent } from './save/saving_progress_dialog.tsx';

export function install_cloud() {
  watch_user_changes();
  save_sagas();
  app_events.once('load_tpx_success', tell_damaged_data);
  connect_editor_parts({ save_to_cloud });
  dialogs.add({
    sign_in: { load: async () => (await import('./sign_in/sign_in_container.tsx')).SignInDialogComponent },
    // It shows when the network is slow, which is no time to fetch it.
    saving_progress: { ready: SavingProgressDialogComponent },
    app_manage_project: { load: async () => (await import('./works/my_works_dialog.tsx')).AppManageProjectComponent },
    manage_project: { load: async () => (await import('./works/my_projects_dialog.tsx')).ManageProjectComponent },
  });
  overlays.add({
    history: {
      place: 'page',
      covers_blocks: true,
      load: async () => (await import('./history/history_page.tsx')).HistoryPage,
      is_shown: (state) => state.restore_history_list_state.show_restore_history_page,
      close: () => app_store.dispatch(action_show_restore_history_page(false)),
    },
  });
}
