import { get_client_config } from '#app/config/client_config.ts';
import { ui_config_variants } from '#app/config/ui_config_variants.ts';
import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { check_online } from '#app/http/check_online.ts';
import { app_store } from '#app/store/app_store.ts';
import { init_ui_config, type PartialUiConfig, set_ui_config } from '#app/store/common_state.ts';
import { sleep } from '#app/utils/sleep.ts';

declare global {
  interface Window {
    /** Set by the boot page when the user chooses to open offline. */
    use_offline_mode?: boolean;
    /** Shows on the boot page that the editor opens offline. */
    switch_mode?: () => void;
  }
}

/** Time for the user to choose "Offline Open" on the boot page. */
const CHOICE_TIME = 1500;

async function is_offline_wanted() {
  const is_online = await check_online(true);
  await sleep(CHOICE_TIME);
  return !is_online || window.use_offline_mode;
}

/** Chooses the features that the editor starts with. */
export async function load_ui_config() {
  const { platform } = get_client_config();
  let variant = ui_config_variants[platform];
  if (!variant) throw new Error(`client_config.json names an unknown platform: ${platform}`);
  if (is_desktop_app()) {
    if (await is_offline_wanted()) {
      variant = ui_config_variants.tavlon4_desktop_offline ?? variant;
      window.switch_mode?.();
    }
    document.querySelector('#text #offline-text')?.remove();
  }
  app_store.dispatch(init_ui_config(variant));
}

/** Lays switches over the active ones. */
export const apply_ui_config = (partial: PartialUiConfig) => void app_store.dispatch(set_ui_config(partial));
