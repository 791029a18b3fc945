import { useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { read_typed, to_usual_width } from '#app/utils/texts.ts';
import { DeleteButton } from '#blocks/toolbox/list_panel/delete_button.tsx';
import { ListItem } from '#blocks/toolbox/list_panel/list_item.tsx';
import { NameInput } from '#blocks/toolbox/list_panel/name_input.tsx';
import { CollElementType } from '#document/collaboration_terms.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { rename_error_map, variable_name_validator } from '#document/naming/variable_name_rules.ts';
import { VariableEditType, type VariableRecord } from '#document/project_document.ts';
import { ask_to_remove } from '#document/references/ask_to_remove.ts';
import { remove_unless_in_use } from '#document/remove_unless_in_use.ts';
import { CollMark } from '#features/presence/coll_mark.tsx';
import { leave_by_key } from '#ui_kit/inputs/leave_by_key.ts';
import { useTypedOver } from '#ui_kit/inputs/use_typed_over.ts';
import { RowButton } from '#ui_kit/lists/row_button.tsx';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { useText } from '#ui_kit/use_text.ts';
import { read_initial_value } from './initial_value.ts';
import type { VariableKind } from './listed_variables.ts';
import { ThemeChoice } from './theme_choice.tsx';

type VariableItemProps = {
  kind: VariableKind;
  variable: VariableRecord;
  is_selected: boolean;
  /** Its initial value is open. */
  is_editing: boolean;
  select: (id: string) => void;
  toggle_editing: (id: string) => void;
};

const { set_variable, remove_variable } = project_doc_ops.variable;
const kind_names = { variable: '变量', list: '列表' };

function open_list(list_id: string) {
  app_store.dispatch(set_dialog_props({ edit_list_dialog_setting: { list_id } }));
  app_store.dispatch(show_dialog({ dialog_type: 'edit_list' }));
}

/** A variable or list of the panel: its monitor, its name, and what can be done with it. */
export function VariableItem({ kind, variable, is_selected, is_editing, select, toggle_editing }: VariableItemProps) {
  const { id, name, theme, visible, is_global, value } = variable;
  const text = useText();
  const name_input = useRef<HTMLInputElement>(null);
  const report = (action: string) => `${kind_names[kind]}-${action}`;

  const rename = (text: string, was_clicked: boolean) => {
    const typed = to_usual_width(text);
    if (typed === name) return true;
    const { current_entity } = app_store.get_state().theatre_state;
    const error = variable_name_validator(typed, kind === 'variable', is_global, current_entity);
    if (error) {
      show_error_toast(rename_error_map[error]);
      return false;
    }
    if (was_clicked) report_click(report('双击改名'));
    set_variable({ variable_id: id, edit_type: VariableEditType.NAME, name: typed });
    return true;
  };
  const remove = () => {
    const holds_something = Array.isArray(value) ? value.length > 0 : value !== 0;
    const ask = ask_to_remove('variable', variable, holds_something);
    remove_unless_in_use(CollElementType.Variable, id, () => remove_variable(id), ask);
  };
  const tool = (icon: string, label: string, data_report: string, on_click: () => void, class_name = 'optional') => (
    <RowButton {...{ icon, class_name, data_report, on_click }} label={`${label}: ${name}`} />
  );
  return (
    <ListItem
      class_name="variable-item"
      {...{ id, is_selected, is_editing, select, name_input }}
      rename_entry={{ text: 'variable/variable_panel/modify_name', data_report: report('改名') }}
    >
      <div className="list-row variable-row">
        <ThemeChoice
          kind={kind}
          theme={theme}
          label={text('dialog/add_variable_dialog/theme')}
          data_report={report('切换样式')}
          choose={(chosen) => set_variable({ variable_id: id, edit_type: VariableEditType.THEME, theme: chosen })}
        />
        <NameInput
          ref={name_input}
          label={text('variable/variable_panel/modify_name')}
          name={name}
          is_chosen={is_selected}
          on_second_click={() => report_click(report('修改名称'))}
          rename={rename}
        />
        <DeleteButton name={name} data_report={report(`删除${kind_names[kind]}`)} remove={remove} />
        {tool(
          visible ? '#iconxianshi' : '#iconicon_yincang',
          text('variable/variable_panel/visible'),
          report(visible ? '隐藏' : '显示'),
          () => set_variable({ variable_id: id, edit_type: VariableEditType.VISIBLE, visible: !visible }),
          visible ? 'optional' : '',
        )}
        {kind === 'list'
          ? tool('#iconicon_list', text('dialog/edit_list_dialog/edit_list'), '列表-编辑', () => open_list(id), '')
          : tool(
              '#iconicon-dropdown',
              text('variable/variable_panel/initial_value'),
              `变量-${is_editing ? '收起' : '展开'}`,
              () => toggle_editing(id),
              'unfold',
            )}
      </div>
      {is_editing && <InitialValue variable={variable} />}
      <CollMark type={CollElementType.Variable} id={id} />
    </ListItem>
  );
}

/** What the variable holds when the project starts. */
function InitialValue({ variable }: { variable: VariableRecord }) {
  const { id, value } = variable;
  const text = useText();
  const typing = useTypedOver(String(value), (typed) => {
    const read = read_typed(typed, read_initial_value);
    report_click('变量-初始值');
    set_variable({ variable_id: id, edit_type: VariableEditType.VALUE, value: read });
    return String(read);
  });
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: only keeps the press from the item
    <label className="initial-value" onClick={(event) => event.stopPropagation()}>
      {text('variable/variable_panel/initial_value')}
      <input
        value={typing.text}
        onChange={({ target }) => typing.type(target.value)}
        onBlur={typing.leave}
        onKeyDown={(event) => {
          event.stopPropagation();
          leave_by_key(event, typing.saved_text);
        }}
      />
    </label>
  );
}
