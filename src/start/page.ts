import './store.ts';
import '#ui_kit/page_look.ts';
import { show_start_problem } from '#app/boot_loader.ts';
import { load_client_config, on_client_config_ready } from '#app/config/client_config.ts';
import { prefetch_language } from '#app/i18n/i18n_core.ts';
import { connect_open_work } from '#app/reports/runtime_log.ts';
import { get_project_info } from '#document/project_info.ts';
import { install_features } from '#start/features.ts';
import { listen_to_desktop } from './desktop_messages.ts';
import { install_page_handlers } from './page_handlers.ts';
import { root_saga } from './root_saga.ts';
import { start_editor } from './start_editor.tsx';

/** Installs the features, then draws the editor as soon as its settings are there. */
export function start_page() {
  prefetch_language();
  connect_open_work(get_project_info);
  install_features();
  root_saga();
  install_page_handlers();
  listen_to_desktop();

  on_client_config_ready(() => {
    start_editor().catch((error) => {
      console.error(error);
      show_start_problem('program');
    });
  });
  load_client_config().catch((error) => {
    console.error('Error fetching config', error);
    show_start_problem('settings');
  });
}
