import { is_online } from '#app/http/check_online.ts';
import { type ImageChecks, image_checks } from '#app/images/image_checks.ts';
import { report_bag_operation } from '#app/reports/analytics.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props } from '#app/store/dialog_state.ts';
import { on_action } from '#app/store/on_action.ts';
import { show_until_closed } from '#app/store/show_until_closed.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { create_task_queue } from '#app/utils/task_queue.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import { shown_url } from '#assets/resources/stand_ins.ts';
import { note_addition } from '#document/additions.ts';
import { resolve_style_image } from '#document/entities/style_images.ts';
import { truncate_text } from '#document/naming/name_rules.ts';
import { open_document } from '#document/open_document.ts';
import type { VariableRecord } from '#document/project_document.ts';
import { open_project_signal } from '#document/project_info.ts';
import { is_tpx } from '#files/load/check_tpx.ts';
import { load_error_code } from '#files/load/load_error.ts';
import { tell_load_error } from '#files/load/load_failure.ts';
import { is_of_earlier_editor } from '#files/load/prepare_tpx.ts';
import { action_load_tpxp_jsons } from '#files/load/project_load_actions.ts';
import { ask_about_application_versions } from '#files/load/version_questions.ts';
import type { MigrationNotice } from '#files/migration/run_steps.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { add_tpxp_to_project } from './add_tpxp_to_project.ts';
import { merge_tpxp_packages, type TpxpImportBatch } from './merge_packages.ts';
import { check_and_migrate_tpxp, type ReadPackage } from './read_package.ts';
import { check_duplicate_variables } from './variable_conflicts.ts';

const { dispatch } = app_store;

const tell_combined = (content: string, names: string[]) =>
  names.length > 0 &&
  dispatch(show_toast({ content, content_value: { variables: truncate_text([...new Set(names)].join(', '), 30) } }));

type Answer = 'combine' | 'rename';

/** Gives nothing when the dialog is closed without an answer. */
async function ask_about_duplicates(
  { theatre }: TpxpImportBatch,
  duplicated_var: VariableRecord[],
  renamed_vars: VariableRecord[],
  project: AbortSignal,
  checks: ImageChecks,
) {
  let given: Answer | undefined;
  const button = (answer: Answer, report: string) => ({
    text: `duplicated_var/${answer}`,
    callback() {
      given = answer;
      report_bag_operation('变量重名弹窗', report);
      dispatch(close_dialog({ dialog_type: 'confirm_rename' }));
    },
  });
  const actors = Object.values(theatre.entity);
  const style = theatre.styles[actors[0]?.current_style_id ?? ''];
  const image = style ? await resolve_style_image(style.base64_url ?? '', style.cdn_url, checks, style.name) : '';
  project.throwIfAborted();
  const confirm_rename_dialog_setting = {
    duplicated_var,
    renamed_vars,
    entity_num: actors.length,
    image: shown_url(image),
    btn_combine: button('combine', '合并变量'),
    btn_rename: button('rename', '重命名变量'),
  };
  dispatch(set_dialog_props({ confirm_rename_dialog_setting }));
  await show_until_closed('confirm_rename', project);
  return given;
}

/** One that is refused does not keep the others out. */
async function read_packages(jsons: unknown[]) {
  const packages: ReadPackage[] = [];
  const notices = new Set<MigrationNotice>();
  let has_old_blocks = false;
  for (const json of jsons) {
    try {
      const is_old = is_tpx(json) && is_of_earlier_editor(json.version);
      packages.push(await check_and_migrate_tpxp(json, notices));
      has_old_blocks ||= is_old;
    } catch (error) {
      console.error(error);
      report_runtime_log(load_error_code(error), error);
      await tell_load_error(error);
    }
  }
  return { packages, notices: [...notices, ...(has_old_blocks ? ['updated_tpxp'] : [])] };
}

async function add_packages(jsons: unknown[], project: AbortSignal) {
  project.throwIfAborted();
  const versions = jsons.filter(is_tpx).map((json) => json.application_version);
  if (!(await ask_about_application_versions(versions, project))) return;
  stop_if_running();
  const { packages, notices } = await read_packages(jsons);
  project.throwIfAborted();
  if (packages.length === 0) return;
  const { batch, combined_names } = merge_tpxp_packages(packages, open_document());
  const checks = image_checks();
  const { duplicates, renamed } = check_duplicate_variables(Object.values(batch.variables), open_document());
  const answer =
    duplicates.length > 0 ? await ask_about_duplicates(batch, duplicates, renamed, project, checks) : 'rename';
  if (!answer) return;
  const combined = await add_tpxp_to_project(batch, answer === 'combine', project, checks);
  tell_combined('backpack/notice/combine_vars', combined);
  tell_combined('backpack/notice/combine_vars_auto', combined_names);
  for (const notice of notices) dispatch(show_toast({ content: `project_open_notice/${notice}` }));
}

/** The packages are meant for one project: the import ends when another replaces it. */
async function import_tpxp_packages(jsons: unknown[], project: AbortSignal) {
  try {
    await unless_aborted(project, add_packages(jsons, project));
  } catch (error) {
    if (project.aborted) return;
    console.error('The packages could not be added', error);
    dispatch(show_toast({ content: is_online() ? 'upload_error/source_error' : 'bad_network_notice', type: 'error' }));
  }
}

/** One import after the other, so that each sees the names and variables that the one before has added. */
export function tpxp_load_sagas() {
  const in_turn = create_task_queue();
  on_action(action_load_tpxp_jsons, ({ tpxp_jsons }) => {
    const project = open_project_signal();
    void note_addition(in_turn(() => import_tpxp_packages(tpxp_jsons, project)));
  });
}
