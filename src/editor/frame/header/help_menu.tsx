import { get_client_config } from '#app/config/client_config.ts';
import type { UiConfig } from '#app/config/ui_config_variants.ts';
import { fetch_update_info } from '#app/config/updates.ts';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { stop_running } from '#editor/frame/stop_running.ts';
import { hide_code_panel } from '#features/code_view/code_panel_state.ts';
import { open_base_tutorial_dialog } from '#features/learning/courses/open_course_list.ts';
import { start_tutorial } from '#features/learning/tutorial/start_tutorial.ts';
import { open_convert_to_exe_dialog } from '#features/publishing/convert/open_convert_to_exe_dialog.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { NewsText } from './news_text.tsx';
import { shown_entries } from './shown_entries.ts';

const stop_and_show = (dialog_type: string) => () => {
  stop_running();
  app_store.dispatch(show_dialog({ dialog_type }));
};

/** The same entry closes the panel again. */
function show_or_hide_code() {
  if (app_store.get_state().code_panel_state.visible) app_store.dispatch(hide_code_panel());
  else stop_and_show('code_convert')();
}

function convert_to_exe() {
  stop_running();
  open_convert_to_exe_dialog();
}

function open_help_book() {
  stop_if_running();
  const { help_book } = get_client_config();
  open_url(help_book[get_language() as keyof typeof help_book]);
}

function open_feedback_form() {
  stop_running();
  open_url(get_client_config().feedback);
}

/** Where the newest desktop application is to be had. Without the news of it nothing opens. */
async function open_download_page() {
  const info = await fetch_update_info().catch(() => undefined);
  if (info) open_url(info.update_url);
}

const help_entries = (ui_cfg: UiConfig, are_courses_new: boolean) =>
  shown_entries([
    { when: ui_cfg.guide, text: 'header/guide', data_report: '帮助-新手引导', on_click: start_tutorial },
    {
      when: ui_cfg.basic_tutorial,
      text: <NewsText id="header/basic_tutorial" is_new={are_courses_new} />,
      data_report: '帮助-教程功能',
      on_click: open_base_tutorial_dialog,
    },
    { when: ui_cfg.help_book, text: 'header/help_book', data_report: '帮助-塔芙图鉴', on_click: open_help_book },
    { when: ui_cfg.user_feedback, text: 'header/feedback', data_report: '帮助-反馈', on_click: open_feedback_form },
  ]);

const tool_entries = (ui_cfg: UiConfig) =>
  shown_entries([
    { text: 'header/download_application', data_report: '工具-下载客户端', on_click: open_download_page },
    {
      when: ui_cfg.blocks_pic,
      text: 'header/blocks_pic',
      data_report: '工具-积木图片',
      on_click: stop_and_show('blocks_pic'),
    },
    {
      when: ui_cfg.save && !is_desktop_offline_mode(),
      text: 'header/teach_plan',
      on_click: stop_and_show('teach_plan'),
    },
    { text: 'header/code_convert', data_report: '工具-代码转换', on_click: show_or_hide_code },
    {
      when: ui_cfg.hardware_helper,
      text: 'header/hardware_helper',
      data_report: '工具-硬件助手',
      on_click: stop_and_show('download_hardware'),
    },
    { when: ui_cfg.convert_to_exe, text: 'header/convert_to_exe', data_report: '进入档转坊', on_click: convert_to_exe },
  ]);

export const help_menu = (ui_cfg: UiConfig, are_courses_new: boolean) =>
  shown_entries([
    {
      when: ui_cfg.help,
      text: 'header/help',
      data_report_hover: '帮助',
      sub_items: help_entries(ui_cfg, are_courses_new),
    },
    { when: ui_cfg.tool, text: 'header/tool', data_report_hover: '工具', sub_items: tool_entries(ui_cfg) },
  ]);
