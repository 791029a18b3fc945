/*
 * Leads the user to the two cloud dialogs once their conditions are met. Both openers report the
 * click first, so attempts that stop at the login are counted too. The manager also needs a saved
 * work before it opens, while the add dialog leaves the saving to its confirmation. The type and
 * callback for the add dialog travel through the dialog store, not as props.
 */
import { get_client_config } from '#app/config/client_config.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { code_book_link } from '#blocks/toolbox/help_book/code_book_link.ts';
import { CV_LIMITS, type CVType } from '#cloud_data';
import { cloud_variables_of } from '#document/cloud_variable_records.ts';
import { check_login } from '#features/cloud/account_session.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { show_confirm } from '#ui_kit/dialogs/show_confirm.ts';
import { useText } from '#ui_kit/use_text.ts';
import { cv_report } from '../cv_types.ts';

type CloudVariableSetting = { type: CVType; on_success?: (id: string, type: CVType) => void };

/** Cloud data belongs to a work in the cloud. Tells whether there is one, after saving where it was missing. */
export const ensure_work_saved = async () =>
  Boolean(app_store.get_state().project_state.work_id || (await save_to_cloud()));

/**
 * Rendered inside the confirm dialog in place of a plain tip, because its text contains a button
 * that opens the help page.
 */
function CloudListLimitNotice() {
  const text = useText();
  const { help_book } = get_client_config();
  // Joins the help address of the current language with the link to the list's page. The cast
  // tells the compiler to take the language as a key of `help_book`.
  const open_help = () => open_url(help_book[get_language() as keyof typeof help_book] + code_book_link('cloud_list'));
  return (
    <>
      <p>{text('cloud_variable/max_limit_public_list')}</p>
      <p>
        {text('cloud_variable/list_fail_tip_1')}
        <button type="button" className="cloud-link" onClick={open_help}>
          {text('cloud_variable/list_fail_tip_2')}
        </button>
        {text('cloud_variable/list_fail_tip_3')}
      </p>
    </>
  );
}

export async function open_add_cloud_variable_dialog(type: CVType, on_success?: CloudVariableSetting['on_success']) {
  report_click(cv_report(type, '创建'));
  if (!(await check_login())) return;
  // Only lists are stopped here; for variables the dialog opens whatever their number. `>=` also
  // covers a project that already holds more than the limit.
  if (type === 'public_list' && cloud_variables_of(type).length >= CV_LIMITS[type]) {
    show_confirm({ title: 'cloud_variable/add/list', child_component: CloudListLimitNotice });
    return;
  }
  // Must come before the dialog is shown: it takes its initial type from this setting on the first
  // render and would fall back to 'public' without it.
  app_store.dispatch(set_dialog_props({ cloud_variable_setting: { type, on_success } }));
  app_store.dispatch(show_dialog({ dialog_type: 'add_cloud_variable' }));
}

export async function open_cloud_manager(type: CVType) {
  report_click(cv_report(type, '云服务器'));
  // The order matters: without a login, no save is attempted, and without a saved work the manager
  // stays closed.
  if ((await check_login()) && (await ensure_work_saved()))
    app_store.dispatch(show_dialog({ dialog_type: 'cloud_manager' }));
}

/**
 * Adds the setting to the store's types from here, so the dialog store need not import this
 * feature. It has no effect at run time.
 */
declare module '#app/store/dialog_state.ts' {
  interface DialogSettings {
    cloud_variable_setting?: CloudVariableSetting;
  }
}
