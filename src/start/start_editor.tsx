import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { get_client_config } from '#app/config/client_config.ts';
import { load_ui_config } from '#app/config/load_ui_config.ts';
import { init_language } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { set_account_env } from '#features/cloud/account_env_config.ts';
import { runtime_wiring } from '#runtime/runtime_wiring.ts';
import { init_embed_listener } from './embed_listener.ts';
import { HotSwappingIntlProviderComponent } from './hot_swapping_intl_provider.tsx';

/** Chooses the features and the language, then draws the editor. */
export async function start_editor() {
  set_account_env(get_client_config().api_env);
  await load_ui_config();
  await init_language(() => {
    init_embed_listener();
    runtime_wiring();
    createRoot(document.getElementById('root') as HTMLElement).render(
      <Provider store={app_store.get_store()}>
        <HotSwappingIntlProviderComponent />
      </Provider>,
    );
  });
}
