import './header_bar.css';
import { useEffect, useState } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { action_set_help_pos } from '#app/store/header_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import type { IntlMenuEntry } from '#ui_kit/menus/intl_menu.tsx';
import { Overlays } from '#ui_kit/overlays.tsx';
import { Icon, IntlMenu, IntlMenuShowMode, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { BackpackButton } from './backpack_button.tsx';
import { file_menu } from './file_menu.ts';
import { help_menu } from './help_menu.tsx';
import { mode_menu } from './mode_menu.ts';
import { ProjectNameInput } from './project_name_input.tsx';
import { PublishButton } from './publish_button.tsx';
import { SaveButton } from './save_button.tsx';
import { is_collaborator } from './save_project.ts';
import { settings_menu } from './settings_menu.tsx';
import { useAboutNews } from './use_about_news.ts';
import { useFeaturedEvents } from './use_featured_events.ts';
import { UserMenu } from './user_menu.tsx';

type HeaderMenu = {
  id?: string;
  /** Message id. */
  name: string;
  icon: string;
  items: () => IntlMenuEntry[];
  data_report?: string;
  /** There is something in it that the user has not seen yet. */
  is_new?: boolean;
};

export type HeaderBarProps = { set_language: (code: string) => Promise<void> };

/** Whoever wants to point at the help finds its place in the store. */
function tell_help_position() {
  const place = document.getElementById('help_btn')?.getBoundingClientRect();
  if (place) app_store.dispatch(action_set_help_pos({ x: place.x, y: place.y }));
}

/** The bar at the top of the editor. After a click on one of its menus the others open under the pointer. */
export function HeaderBar({ set_language }: HeaderBarProps) {
  const ui_cfg = useAppSelector((state) => state.common_state.ui_cfg);
  const has_seen_courses = useAppSelector((state) => state.userinfo_state.has_seen_primary_course);
  const may_publish = useAppSelector(() => !is_collaborator());
  const text = useText();
  const [menu_list_show_type, set_show_type] = useState<IntlMenuShowMode>(IntlMenuShowMode.CLICK);
  const about = useAboutNews();
  const events = useFeaturedEvents();
  // biome-ignore lint/correctness/useExhaustiveDependencies: in another mode other buttons stand before it
  useEffect(tell_help_position, [ui_cfg]);
  useEffect(() => {
    const listening = new AbortController();
    // Whoever closes a menu by a key wants no other on the pointer's way.
    const leave_by_key = ({ key }: KeyboardEvent) => key === 'Escape' && set_show_type(IntlMenuShowMode.CLICK);
    window.addEventListener('keydown', leave_by_key, { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, []);
  if (!ui_cfg) return null;

  const menu = ({ id, name, icon, items, data_report, is_new }: HeaderMenu) => (
    <div className="header-menu" key={name}>
      <LegacyButton
        id={id}
        type="light-header"
        width={64}
        height={52}
        aria-label={text(name)}
        aria-haspopup="menu"
        tooltip={menu_list_show_type === IntlMenuShowMode.CLICK ? name : undefined}
        data_report={data_report}
        on_click={() => set_show_type(IntlMenuShowMode.HOVER)}
      >
        <Icon id={icon} size={26} dropdown />
        {is_new && <span className="news-dot" />}
      </LegacyButton>
      <IntlMenu items={items} show={menu_list_show_type} checked_style="bar" />
    </div>
  );
  const are_courses_new = ui_cfg.basic_tutorial && !has_seen_courses;
  const is_online = ui_cfg.mode === 'tavlon4_desktop_online';
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard opens its menus without the pointer
    <header id="tavlon_header" onMouseLeave={() => set_show_type(IntlMenuShowMode.CLICK)}>
      {ui_cfg.logo && (
        <LegacyButton
          type="light-header"
          width={120}
          height={52}
          tooltip="header/home"
          data_report="进入官网"
          on_click={() => open_url(get_client_config().community)}
        >
          <Icon id="#iconLOGO" size={122} />
        </LegacyButton>
      )}
      {ui_cfg.file_btn && menu({ name: 'header/file', icon: '#iconbar_icon_folder', items: () => file_menu(ui_cfg) })}
      {ui_cfg.backpack_btn && <BackpackButton is_menu_open={menu_list_show_type === IntlMenuShowMode.HOVER} />}
      {ui_cfg.help_btn &&
        menu({
          id: 'help_btn',
          name: 'header/help',
          icon: '#iconbar_icon_help',
          items: () => help_menu(ui_cfg, are_courses_new),
          is_new: are_courses_new,
        })}
      {ui_cfg.setting_btn &&
        menu({
          id: 'header-setting-btn',
          name: 'header/settings',
          icon: '#iconbar_icon_set',
          items: () => settings_menu(ui_cfg, set_language, { about, events }),
          data_report: '设置入口',
          is_new: about.has_news || events.has_news,
        })}
      {ui_cfg.switch_mode &&
        menu({
          id: 'header-switch-btn',
          name: 'header/switch_offline_or_online',
          icon: is_online ? '#icnonline' : '#icnoffline',
          items: () => mode_menu(ui_cfg.mode),
        })}
      <div className="header-gap" />
      <Overlays place="header" />
      {ui_cfg.project_name && <ProjectNameInput />}
      {ui_cfg.save && <SaveButton />}
      {ui_cfg.publish && may_publish && <PublishButton />}
      {ui_cfg.user_info && (
        <UserMenu
          ui_cfg={ui_cfg}
          menu_list_show_type={menu_list_show_type}
          on_open={() => set_show_type(IntlMenuShowMode.HOVER)}
        />
      )}
    </header>
  );
}
