/*
 * Shows the form that names and creates a cloud variable or a cloud list. The starting type comes
 * from `cloud_variable_setting` in the dialog store, which has to be set before the dialog is
 * shown. Typing checks the name at once; confirming saves the work if needed, checks the name
 * again and then creates the record. Since the dialog can be closed during those waits, unmounting
 * sets a flag that the waiting steps read.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props } from '#app/store/dialog_state.ts';
import { VariableNameRow } from '#blocks/toolbox/list_panel/variable_name_row.tsx';
import { type CVType, CvErrorCode } from '#cloud_data';
import { cloud_variables_of } from '#document/cloud_variable_records.ts';
import { error_map, variable_name_validator } from '#document/naming/variable_name_rules.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import {
  HistoryMessageType,
  is_history_preview,
  post_history_message,
} from '#features/cloud/history/history_page_bridge.ts';
import { DialogActions, DialogFrame, Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { cv_icons, cv_report } from '../cv_types.ts';
import { create_cloud_variable } from '../edit_cloud_variables.ts';
import { ensure_work_saved } from './open_cloud_dialogs.tsx';

/**
 * Offered for variables only; a list comes with its type fixed and shows no tiles.
 */
const SCOPES = [
  { scope: 'public', report: '云变量-公有云' },
  { scope: 'private', report: '云变量-私有云' },
] as const;

/** Makes a cloud variable or a cloud list, as `cloud_variable_setting` asks. */
export function AddCloudVariableDialogComponent({ type: dialog_type }: { type: string }) {
  const setting = useAppSelector((state) => state.dialog_state.setting.cloud_variable_setting);
  const dispatch = useDispatch();
  const text = useText();
  // The setting gives just the initial value; from then on the tiles change this local state.
  const [type, set_type] = useState<CVType>(setting?.type ?? 'public');
  const [{ name, error }, set_name] = useState({ name: '', error: '' });
  const [is_busy, set_is_busy] = useState(false);
  // A ref, because `confirm` goes on after its waits with the values of an old render and would
  // not see a changed state.
  const is_closed = useRef(false);
  // The cleanup of a layout effect runs in the very commit that removes the dialog, so a step that
  // was waiting finds the flag already set.
  useLayoutEffect(
    () => () => {
      is_closed.current = true;
      // Keeps the type and the callback of this opening from staying in the store for later.
      dispatch(set_dialog_props({ cloud_variable_setting: undefined }));
    },
    [dispatch],
  );

  const is_list = type === 'public_list';
  const kind = is_list ? 'list' : 'variable';
  // The name starts out empty with no error, so emptiness has to be tested separately.
  const is_ready = name !== '' && !error;
  const close = () => dispatch(close_dialog({ dialog_type }));

  async function confirm() {
    // The Enter key calls this too, so it cannot rely on the button being disabled or busy.
    if (!is_ready || is_busy) return;
    // A history preview must not change the work: the surrounding page is told to say so, and the
    // dialog stays as it was.
    if (is_history_preview()) return post_history_message(HistoryMessageType.SHOW_PREVENT_SAVE_TOAST);
    // Set before the first wait, to hold off a second confirmation and any change to the name.
    set_is_busy(true);
    const is_saved = await ensure_work_saved();
    if (is_closed.current) return;
    // A co-editor may have taken it since it was typed.
    const may_create = take_name(name) && is_saved;
    // Creation gets a function, not a value, so that it can ask at its own moment whether the
    // dialog is still open. Without permission to create, the empty object leaves both fields
    // undefined, and the form is unlocked below.
    const { id, error_code } = may_create ? await create_cloud_variable(name, type, () => !is_closed.current) : {};
    // `setting` is the one this render saw, so the callback is still at hand even if closing has
    // cleared it from the store.
    if (id) queue_doc_task(() => setting?.on_success?.(id, type));
    // A list stopped by the type limit closes the dialog as well, since that limit does not depend
    // on the name. After other failures the form is usable again.
    if (id || (is_list && error_code === CvErrorCode.TYPE_LIMIT)) close();
    else set_is_busy(false);
  }

  /** Tells whether it may be one. */
  function take_name(name: string) {
    const code = variable_name_validator(name, !is_list, true, '');
    // Keeps a refused name along with its error, so that the field goes on showing what was typed.
    set_name({ name, error: code && error_map[code] });
    return !code;
  }

  return (
    <DialogFrame
      class_name="add-variable-dialog"
      title={text(`cloud_variable/add/${kind}`)}
      close_btn
      on_enter={confirm}
      on_request_close={close}
    >
      <VariableNameRow
        name={name}
        error={error}
        placeholder={`cloud_variable/add_${kind}/placeholder`}
        data_report_on_blur={cv_report(type, '名称')}
        // The name that was confirmed is the one that it gets.
        on_type={(typed) => is_busy || take_name(typed)}
      />
      {!is_list && (
        <div className="dialog-row">
          <span>{text('dialog/add_variable_dialog/property')}</span>
          <div className="scope-tiles">
            {SCOPES.map(({ scope, report }) => (
              // biome-ignore lint/a11y/useSemanticElements: a tile with an icon
              <button
                key={scope}
                type="button"
                role="radio"
                aria-checked={scope === type}
                data-report-click={report}
                onClick={() => set_type(scope)}
              >
                <Icon id={cv_icons[scope]} size={28} />
                {text(`cloud_variable/new_${scope}_variable`)}
              </button>
            ))}
          </div>
        </div>
      )}
      <DialogActions
        back={{ label: text('cloud_variable/cancel'), data_report: cv_report(type, '取消创建'), on_click: close }}
        action={{
          label: text('cloud_variable/confirm'),
          disable: !is_ready,
          is_busy,
          data_report: cv_report(type, '确定创建'),
          on_click: confirm,
        }}
      />
      <p className="cloud-limit-tip">
        {is_list
          ? text('cloud_variable/list_add_tip', { num: cloud_variables_of(type).length })
          : text('cloud_variable/var_add_tip')}
      </p>
    </DialogFrame>
  );
}
