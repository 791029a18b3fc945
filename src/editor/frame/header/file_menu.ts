import type { UiConfig } from '#app/config/ui_config_variants.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { stop_running } from '#editor/frame/stop_running.ts';
import { open_history } from '#features/cloud/history/open_history.ts';
import { type ExampleDialogEntry, set_example_dialog_entry } from '#features/learning/examples/example_dialog_entry.ts';
import { choose_project_file } from '#files/load/choose_project_file.ts';
import { is_collaborator, save_as_new_work, save_to_computer, save_to_new_file } from './save_project.ts';
import { shown_entries } from './shown_entries.ts';
import { sign_in } from './sign_in.ts';

function stop_and_show(dialog_type: string) {
  stop_running();
  app_store.dispatch(show_dialog({ dialog_type }));
}

/** Examples, the user's works and an empty project are chosen in one dialog. */
function open_example(entry: ExampleDialogEntry) {
  set_example_dialog_entry(entry);
  stop_and_show('example');
}

/** The works of an account. */
async function open_work() {
  if (app_store.get_state().userinfo_state.is_login || (await sign_in())) open_example('file-open');
}

function open_local_project() {
  stop_running();
  choose_project_file(stop_running);
}

function show_history() {
  stop_running();
  open_history();
}

export function file_menu(ui_cfg: UiConfig) {
  const { project_state } = app_store.get_state();
  const divider = ui_cfg.mode === 'tavlon4_desktop_offline' ? [] : ['divider' as const];
  const not_for_collaborators = is_collaborator() && { disable: true, hover_tips: 'header/save_to_local/disabled' };
  return shown_entries([
    {
      when: ui_cfg.new_file,
      text: 'header/new',
      data_report: '文件-新建',
      on_click: () => open_example('file-new'),
    },
    {
      when: ui_cfg.open_file,
      text: 'header/open',
      icon: '#iconopen_cloud_file',
      data_report: '文件-打开',
      on_click: open_work,
    },
    {
      when: ui_cfg.save_as,
      text: 'header/save_as',
      icon: '#iconsave_as_file_to_cloud',
      data_report: '文件-另存为',
      ...(project_state.is_coll_work && { disable: true, hover_tips: 'header/save_as/disabled' }),
      on_click: save_as_new_work,
    },
    ...divider,
    {
      when: ui_cfg.project_history,
      text: 'header/restore_project_history',
      data_report: '文件-还原历史版本',
      on_click: show_history,
    },
    ...divider,
    {
      when: ui_cfg.open_local_project,
      text: 'header/open_local_project',
      icon: '#iconopen_local_file',
      data_report: '文件-打开电脑文件',
      on_click: open_local_project,
    },
    {
      text: 'header/import_scratch',
      icon: '#iconopen_local_file',
      on_click: () => stop_and_show('import_scratch'),
    },
    {
      when: ui_cfg.save_to_local,
      text: 'header/save_to_local',
      icon: '#iconsave_file_to_local',
      data_report: '文件-保存到电脑',
      ...not_for_collaborators,
      on_click: save_to_computer,
    },
    {
      when: ui_cfg.save_to_local_as,
      text: 'header/save_to_local_as',
      icon: '#iconsave_as_file_to_local',
      data_report: '另存到电脑',
      ...not_for_collaborators,
      on_click: save_to_new_file,
    },
  ]);
}
