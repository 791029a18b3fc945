import { report_bag_access } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { stop_running } from '#editor/frame/stop_running.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';

/** The backpack goes with the user from one project to the next. */
function open_backpack() {
  stop_running();
  report_bag_access('顶部栏打开背包');
  const { is_login } = app_store.get_state().userinfo_state;
  app_store.dispatch(show_dialog({ dialog_type: is_login ? 'backpack' : 'sign_in' }));
}

export const BackpackButton = () => (
  <LegacyButton
    type="light-header"
    width={64}
    height={52}
    tooltip="header/backpack"
    data_report="背包-入口"
    on_click={open_backpack}
  >
    <Icon id="#iconbar_icon_bag" size={26} />
  </LegacyButton>
);
