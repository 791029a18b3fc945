import { apply_ui_config } from '#app/config/load_ui_config.ts';
import { ui_config_variants } from '#app/config/ui_config_variants.ts';
import { check_online } from '#app/http/check_online.ts';
import { destroy_runtime_log_tracker, init_analytics, report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { refresh_toolbox } from '#blocks/toolbox/toolbox_builder.ts';
import { refresh_user_info } from '#features/cloud/account_session.ts';
import type { IntlMenuItem } from '#ui_kit/menus/intl_menu.tsx';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';

const modes = {
  tavlon4_desktop_online: { text: 'header/online', report: '切换到在线模式', variant: 'tavlon4_desktop' },
  tavlon4_desktop_offline: { text: 'header/offline', report: '切换到离线模式', variant: 'tavlon4_desktop_offline' },
};
type Mode = keyof typeof modes;

/** With a network the desktop application offers more. What the other mode has not goes at once. */
async function switch_mode(mode: Mode) {
  if (app_store.get_state().common_state.ui_cfg?.mode === mode) return;
  if (mode === 'tavlon4_desktop_online' && !(await check_online(true))) {
    show_error_toast('open_project_error/bad_network_notice');
    return;
  }
  apply_ui_config(ui_config_variants[modes[mode].variant] ?? {});
  report_click(modes[mode].report);
  refresh_toolbox();
  destroy_runtime_log_tracker();
  init_analytics();
  // After a start without a network, nobody knows yet who is signed in.
  if (mode === 'tavlon4_desktop_online' && !app_store.get_state().userinfo_state.is_login) await refresh_user_info();
}

export const mode_menu = (current: string) =>
  Object.entries(modes).map(
    ([mode, { text, report }]): IntlMenuItem => ({
      text,
      data_report: report,
      checked: mode === current,
      on_click: () => switch_mode(mode as Mode),
    }),
  );
