import { get_client_config } from '#app/config/client_config.ts';
import type { UiConfig } from '#app/config/ui_config_variants.ts';
import { is_desktop_app } from '#app/desktop/desktop_bridge.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { logout } from '#features/cloud/account_session.ts';
import { after_unsaved_question } from '#files/save/after_unsaved_question.ts';
import { is_save_running } from '#files/save/unsaved_question.ts';
import default_avatar from '#ui_kit/mascot/default_avatar.svg';
import { IntlMenu, type IntlMenuShowMode, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { shown_entries } from './shown_entries.ts';
import { sign_in } from './sign_in.ts';

function show_works() {
  if (is_desktop_app() || get_client_config().uses_local_services)
    app_store.dispatch(show_dialog({ dialog_type: 'app_manage_project' }));
  else open_url(`${get_client_config().community}/my?type=tavlon4`);
}

const sign_out = () =>
  is_save_running() ||
  after_unsaved_question(() => {
    report_click('用户信息-退出登录');
    void logout();
  });

type UserMenuProps = { ui_cfg: UiConfig; menu_list_show_type: IntlMenuShowMode; on_open: () => void };

/** Lets the user sign in, and then stands for the user. */
export function UserMenu({ ui_cfg, menu_list_show_type, on_open }: UserMenuProps) {
  const { nickname, avatar } = useAppSelector((state) => state.userinfo_state);
  const text = useText();
  // One button for both, or the sign-in could not give the focus back.
  const button = nickname
    ? ({ width: 64, 'aria-label': nickname, 'aria-haspopup': 'menu', on_click: on_open } as const)
    : { padding: '0 12px', data_report: '用户信息-登录', on_click: sign_in };
  return (
    <div className="header-menu">
      <LegacyButton {...button} type="light-header" height={52}>
        {nickname ? <img className="user-image" src={avatar || default_avatar} alt="" /> : text('header/login')}
      </LegacyButton>
      {nickname && (
        <IntlMenu
          show={menu_list_show_type}
          position={{ top: '100%', right: 5 }}
          items={shown_entries([
            { text: nickname, disable_intl: true, disable_hover: true },
            'divider',
            {
              when: ui_cfg.my_project,
              text: 'header/my_project',
              data_report: '用户信息-我的作品',
              on_click: show_works,
            },
            {
              when: ui_cfg.account_setting,
              text: 'header/account_setting',
              data_report: '用户信息-账号设置',
              on_click: () => open_url(`${get_client_config().community}/setting`),
            },
            { when: ui_cfg.logout, text: 'header/logout', data_report: '用户信息-退出登录', on_click: sign_out },
          ])}
        />
      )}
    </div>
  );
}
