import { is_debug_on } from '#app/config/client_config.ts';
import type { UiConfig } from '#app/config/ui_config_variants.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { adjust_hsb } from '#app/themes/hsb.ts';
import { type ColorTheme, THEMES } from '#app/themes/themes.ts';
import { set_block_notch } from '#blocks/engine/block_editor.ts';
import { is_block_notch_on, set_flyout_auto_close } from '#blocks/engine/workspace/workspace_preferences.ts';
import { is_flyout_auto_close_setting_on } from '#blocks/toolbox/toolbox_builder.ts';
import { block_errors } from '#runtime/errors/block_errors.ts';
import type { IntlMenuItem } from '#ui_kit/menus/intl_menu.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { set_debugger_state } from '../../debugger/debugger_state.ts';
import { choose_theme } from './choose_theme.ts';
import { EventImages } from './event_images.tsx';
import { NewsText } from './news_text.tsx';
import { shown_entries } from './shown_entries.ts';
import type { useAboutNews } from './use_about_news.ts';
import type { useFeaturedEvents } from './use_featured_events.ts';

const show = (dialog_type: string) => () => app_store.dispatch(show_dialog({ dialog_type }));

const languages = [
  { code: 'zh', text: 'language/simplified-Chinese', report: '切换语言-简体中文' },
  { code: 'tw', text: 'language/traditional-Chinese', report: '切换语言-繁体中文' },
  { code: 'en', text: 'language/english', report: '切换语言-英文' },
];

const language_entries = (set_language: (code: string) => Promise<void>) =>
  languages.map(({ code, text, report }) => ({
    text,
    data_report: report,
    checked: code === get_language(),
    on_click: () => void set_language(code),
  }));

function ThemeName({ theme }: { theme: ColorTheme }) {
  const text = useText();
  return (
    <>
      <span className="theme-mark" style={{ background: adjust_hsb(theme.primary_color) }} />
      {text(`header/${theme.id}`)}
    </>
  );
}

const theme_entries = () =>
  Object.values<ColorTheme>(THEMES).map((theme) => ({
    text: <ThemeName theme={theme} />,
    checked: theme.id === app_store.get_state().common_state.theme.id,
    on_click: () => choose_theme(theme),
  }));

/** Two ways, of which one holds. */
type Choice = { is_second: boolean; choose: (second: boolean) => void; names: [text: string, report: string][] };

const choice_entries = ({ is_second, choose, names }: Choice) =>
  names.map(
    ([text, data_report], index): IntlMenuItem => ({
      text,
      data_report,
      checked: is_second === (index === 1),
      on_click: () => choose(index === 1),
    }),
  );

const block_style = (): Choice => ({
  is_second: is_block_notch_on(),
  choose: set_block_notch,
  names: [
    ['header/block_style/magnet_adsorption', '积木样式切换-磁吸'],
    ['header/block_style/classic_splice', '积木样式切换-经典'],
  ],
});

const flyout_mode = (): Choice => ({
  is_second: !is_flyout_auto_close_setting_on(),
  choose(is_resident) {
    block_errors.hide_block_error();
    set_flyout_auto_close(!is_resident);
  },
  names: [
    ['header/automatically_close', 'Pre-收起模式'],
    ['header/resident_mode', 'Pre-常驻模式'],
  ],
});

type News = { about: ReturnType<typeof useAboutNews>; events: ReturnType<typeof useFeaturedEvents> };

export const settings_menu = (
  ui_cfg: UiConfig,
  set_language: (code: string) => Promise<void>,
  { about, events }: News,
) =>
  shown_entries([
    { when: ui_cfg.language_setting, text: 'header/language', sub_items: language_entries(set_language) },
    { when: ui_cfg.theme_setting, text: 'header/theme', data_report_hover: '选择主题色', sub_items: theme_entries() },
    {
      when: ui_cfg.block_setting,
      text: 'header/block_style',
      data_report_hover: '积木样式切换',
      sub_items: choice_entries(block_style()),
    },
    {
      when: ui_cfg.flyout_setting,
      text: 'header/flyout_mode',
      data_report_hover: '积木栏模式切换',
      sub_items: choice_entries(flyout_mode()),
    },
    'divider',
    {
      when: ui_cfg.operation_entry && events.list.length > 0,
      text: <NewsText id="header/operation_entry" is_new={events.has_news} on_look={events.look} />,
      data_report_hover: 'header/operation_entry',
      sub_items: [{ text: <EventImages events={events.list} />, style: { height: 'auto', padding: '8px 0' } }],
    },
    {
      when: ui_cfg.device_detect,
      text: 'header/device_detect',
      data_report: '设置-设备检测',
      on_click: show('device_detect'),
    },
    {
      when: ui_cfg.orlin,
      text: 'header/orlin',
      data_report: '设置-手机编程Orlin',
      on_click: show('orlin_promotion'),
    },
    {
      when: ui_cfg.about_tavlon,
      text: <NewsText id="header/about" is_new={about.has_news} />,
      data_report: '设置-关于',
      on_click: about.open,
    },
    {
      when: is_debug_on(),
      text: <>开发者选项</>,
      sub_items: [
        {
          text: <>打开控制台</>,
          on_click: () => void app_store.dispatch(set_debugger_state({ is_debug_mode: true })),
        },
      ],
    },
  ]);
