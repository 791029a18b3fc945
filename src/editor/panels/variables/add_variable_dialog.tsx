import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { useDispatch } from 'react-redux';
import { v4 as new_id } from 'uuid';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props } from '#app/store/dialog_state.ts';
import { get_style_picture } from '#assets/resources/style_url_registry.ts';
import { VariableNameRow } from '#blocks/toolbox/list_panel/variable_name_row.tsx';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { error_map, variable_name_validator } from '#document/naming/variable_name_rules.ts';
import { queue_doc_task } from '#document/store/doc_task_queue.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { DialogActions, DialogFrame, Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import type { VariableKind } from './listed_variables.ts';
import { ThemeButtons } from './theme_choice.tsx';

type AddVariableDialogSetting = {
  type: VariableKind;
  /** Who owns it, if it is not for all. */
  current_entity_id: string;
  /** Is told the new variable's id, once it can be used. */
  handle_confirmed_value?: (id: string) => void;
};

type NewVariable = { name: string; is_global: boolean; theme: string };

function add_variable(setting: AddVariableDialogSetting, { name, is_global, theme }: NewVariable) {
  const { type, current_entity_id, handle_confirmed_value } = setting;
  const id = new_id();
  project_doc_ops.variable.add_variable({
    id,
    type: type === 'list' ? 'list' : 'any',
    is_global,
    scale: 1,
    visible: true,
    theme,
    value: type === 'list' ? [] : 0,
    name,
    offset: { x: 0, y: 0 },
    position: get_stage_facade().get_next_cv_position(type === 'list'),
    ...(!is_global && { current_entity: current_entity_id }),
  });
  if (handle_confirmed_value) queue_doc_task(() => handle_confirmed_value(id));
}

/** Makes a variable or a list, as `add_variable_dialog_setting` asks. */
export function AddVariableDialogComponent({ type: dialog_type }: { type: string }) {
  const given = useAppSelector((state) => state.dialog_state.setting.add_variable_dialog_setting);
  const dispatch = useDispatch();
  useLayoutEffect(() => () => void dispatch(set_dialog_props({ add_variable_dialog_setting: undefined })), [dispatch]);
  return given && <AddVariableDialog setting={given} close={() => dispatch(close_dialog({ dialog_type }))} />;
}

function AddVariableDialog({ setting, close }: { setting: AddVariableDialogSetting; close: () => void }) {
  const { type, current_entity_id } = setting;
  const owner = useAppSelector(
    ({ theatre_state: { actors, scenes } }) => actors[current_entity_id] ?? scenes[current_entity_id],
  );
  const text = useText();
  const [name, set_name] = useState('');
  const [is_meant_for_all, set_is_meant_for_all] = useState(true);
  // A co-editor may have removed the owner meanwhile.
  const is_global = is_meant_for_all || !owner;
  const [theme, set_theme] = useState('common');
  // Nobody is told off before the first letter.
  const [is_checked, set_is_checked] = useState(false);
  const is_done = useRef(false);

  // Asked again after every change of the store: a co-editor may take the name meanwhile.
  const error = useAppSelector(() =>
    is_checked ? variable_name_validator(name, type === 'variable', is_global, current_entity_id) : '',
  );
  const is_ready = name !== '' && !error;
  const confirm = () => {
    if (!is_ready || is_done.current) return;
    is_done.current = true;
    add_variable(setting, { name, is_global, theme });
    close();
  };

  const kind = type === 'list' ? '列表' : '变量';
  const kind_text = text(`dialog/add_variable_dialog/type/${type}`);
  const scope = (for_all: boolean, label: string, image: ReactNode) => (
    // biome-ignore lint/a11y/useSemanticElements: a tile with an image
    <button
      type="button"
      role="radio"
      aria-checked={is_global === for_all}
      data-report-click={`${kind}-新建${for_all ? '全局' : '角色'}${kind}`}
      onClick={() => {
        set_is_meant_for_all(for_all);
        set_is_checked(true);
      }}
    >
      {image}
      {text(label)}
      {kind_text}
    </button>
  );
  return (
    <DialogFrame
      class_name="add-variable-dialog"
      title={text(`dialog/add_variable_dialog/new_${type}`)}
      close_btn
      on_enter={confirm}
      on_request_close={close}
    >
      <VariableNameRow
        name={name}
        error={error && error_map[error]}
        placeholder={`dialog/add_variable_dialog/variable_name_placeholder_${type}`}
        on_type={(typed) => {
          set_name(typed);
          set_is_checked(true);
        }}
      />
      <div className="dialog-row">
        <span>{text('dialog/add_variable_dialog/property')}</span>
        <div className="scope-tiles" role="radiogroup" aria-label={text('dialog/add_variable_dialog/property')}>
          {scope(
            true,
            'dialog/add_variable_dialog/global',
            <Icon id={type === 'list' ? '#iconicon_list' : '#iconicon_quanjubianliang'} size={28} />,
          )}
          {owner &&
            scope(
              false,
              'dialog/add_variable_dialog/entity',
              <img src={get_style_picture(owner.current_style_id)} alt="" />,
            )}
        </div>
      </div>
      <div className="dialog-row">
        <span>{text('dialog/add_variable_dialog/theme')}</span>
        <ThemeButtons
          kind={type}
          theme={theme}
          label={text('dialog/add_variable_dialog/theme')}
          report={`${kind}-选择主题`}
          choose={set_theme}
        />
      </div>
      <DialogActions
        back={{ label: text('cloud_variable/cancel'), data_report: `${kind}-取消新建`, on_click: close }}
        action={{
          label: text('cloud_variable/confirm'),
          disable: !is_ready,
          data_report: `${kind}-确认新建`,
          on_click: confirm,
        }}
      />
    </DialogFrame>
  );
}

declare module '#app/store/dialog_state.ts' {
  interface DialogSettings {
    add_variable_dialog_setting?: AddVariableDialogSetting;
  }
}
