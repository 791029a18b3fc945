import '#blocks/toolbox/list_panel/variable_panel.css';
import { useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { AddButton, ListPanel } from '#blocks/toolbox/list_panel/list_panel.tsx';
import { usePanelSelection } from '#blocks/toolbox/list_panel/use_panel_selection.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import type { VariableRecord } from '#document/project_document.ts';
import { get_current_entity } from '#document/theatre/theatre_selectors.ts';
import { LazyRow } from '#ui_kit/lists/lazy_row.tsx';
import { useDragSort } from '#ui_kit/lists/use_drag_sort.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { listed_variables, type VariableKind } from './listed_variables.ts';
import { VariableItem } from './variable_item.tsx';

function add_variable(type: VariableKind) {
  const current_entity_id = app_store.get_state().theatre_state.current_entity;
  app_store.dispatch(set_dialog_props({ add_variable_dialog_setting: { type, current_entity_id } }));
  app_store.dispatch(show_dialog({ dialog_type: 'add_variable' }));
}

/** The variables or lists that the selected actor or scene can use, above the blocks that use them. */
export function VariablePanelComponent({ type }: { type: VariableKind }) {
  const records = useAppSelector((state) => state.variable_state);
  const order = useAppSelector((state) => state.variable_order_state);
  const entity_id = useAppSelector((state) => state.theatre_state.current_entity);
  const entity_name = useAppSelector((state) => get_current_entity(state.theatre_state)?.name);
  const { selected_id, editing_id, select, toggle_editing } = usePanelSelection(type);
  const text = useText();

  const { own, global } = listed_variables(records, order, type, entity_id);
  const kind = text(`variable/variable_panel/${type}`);
  const section = (heading: string, variables: VariableRecord[]) =>
    variables.length > 0 && (
      <VariableSection
        heading={heading}
        kind={type}
        {...{ variables, order, selected_id, editing_id, select, toggle_editing }}
      />
    );
  const reported = type === 'list' ? '列表' : '变量';
  const add_button = (
    <AddButton
      classnames="add-variable"
      data_report={`${reported}-添加${reported}`}
      on_click={() => add_variable(type)}
    >
      {text(type)}
    </AddButton>
  );
  return (
    <ListPanel
      class_name="variable-panel"
      header={add_button}
      label={kind}
      has_items={own.length + global.length > 0}
      reports={{ collapse: `${reported}-收起菜单`, expand: `${reported}-展开菜单` }}
    >
      {section(`${text('variable/variable_panel/entity')}${kind}（${entity_name}）`, own)}
      {section(`${text('variable/variable_panel/global')}${kind}`, global)}
    </ListPanel>
  );
}

type VariableSectionProps = {
  heading: string;
  kind: VariableKind;
  variables: VariableRecord[];
  /** Of all variables and lists of the project. */
  order: string[];
  selected_id: string;
  editing_id: string;
  select: (id: string) => void;
  toggle_editing: (id: string) => void;
};

function VariableSection(props: VariableSectionProps) {
  const { heading, kind, variables, order, selected_id, editing_id, select, toggle_editing } = props;
  const list = useRef<HTMLUListElement>(null);
  const position = (index: number) => order.indexOf(variables[index]?.id ?? '');
  const guide = useDragSort(list, {
    item: '.variable-item',
    except: 'input:focus, button, .initial-value',
    on_start: () => project_doc_ops.user.set_current_drag('variable'),
    on_sort: (from, to) => {
      report_click('变量-调整顺序');
      project_doc_ops.variable.set_variable_order(position(from), position(to));
    },
  });
  return (
    <section>
      <h3>{heading}</h3>
      <ul ref={list}>
        {variables.map((variable, index) => (
          <LazyRow key={variable.id} index={index} className="variable-item">
            <VariableItem
              kind={kind}
              variable={variable}
              is_selected={variable.id === selected_id}
              is_editing={variable.id === editing_id}
              select={select}
              toggle_editing={toggle_editing}
            />
          </LazyRow>
        ))}
      </ul>
      {guide}
    </section>
  );
}
