/*
 * Draws the toolbox panel that lists a project's cloud variables or cloud lists. The two exported
 * panels share one component and differ only in their title and types. Rows come from the records
 * in the store, grouped by type, and edits go to the document operations, so a row changes when
 * its record does. The row itself remembers only whether its deletion is under way.
 */
import '#blocks/toolbox/list_panel/variable_panel.css';
import './cloud_variable_panel.css';
import { useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { DeleteButton } from '#blocks/toolbox/list_panel/delete_button.tsx';
import { AddButton, ListPanel } from '#blocks/toolbox/list_panel/list_panel.tsx';
import type { CVType } from '#cloud_data';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import type { CloudVariableRecord } from '#document/project_document.ts';
import { ask_to_remove } from '#document/references/ask_to_remove.ts';
import {
  HistoryMessageType,
  is_history_preview,
  post_history_message,
} from '#features/cloud/history/history_page_bridge.ts';
import { LazyRow } from '#ui_kit/lists/lazy_row.tsx';
import { RowButton } from '#ui_kit/lists/row_button.tsx';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { cv_icons, cv_report } from '../cv_types.ts';
import { delete_cloud_variable } from '../edit_cloud_variables.ts';
import { open_add_cloud_variable_dialog, open_cloud_manager } from './open_cloud_dialogs.tsx';

/**
 * Keyed by `CVType`, so the compiler asks for a heading as soon as a type is added.
 */
const HEADINGS: Record<CVType, string> = {
  public: 'cloud_variable/variable_panel/public_variable',
  private: 'cloud_variable/variable_panel/private_variable',
  public_list: 'cloud_list',
};

function CloudVariablePanelItem({ cv }: { cv: CloudVariableRecord }) {
  const { id, name, type, visible } = cv;
  const text = useText();
  const [is_deleting, set_is_deleting] = useState(false);
  function ask_first() {
    // Refuses before the question is put, so that nobody confirms a deletion that a history
    // preview does not allow.
    if (is_history_preview()) return post_history_message(HistoryMessageType.SHOW_PREVENT_SAVE_TOAST);
    // Players may have reached something in it, whether or not a block uses it now.
    ask_to_remove('cloud_variable', cv, true, 'cloud_variable/delete_tip')(remove);
  }
  // Runs only after the user has agreed, as the callback handed to `ask_to_remove`.
  async function remove() {
    // Agreeing again while the first deletion is under way does not send a second one.
    if (is_deleting) return;
    set_is_deleting(true);
    await delete_cloud_variable(cv);
    // Matters where the record is still there after the call: the row is then no longer busy and
    // can be deleted again.
    set_is_deleting(false);
  }
  // Sends the opposite of the value this row was drawn with. `edit_type` names the field that
  // changes.
  const toggle = () =>
    project_doc_ops.cloud_variable.set_cloud_variable({ variable_id: id, visible: !visible, edit_type: 'visible' });
  return (
    <li className="list-item variable-item" aria-busy={is_deleting}>
      <div className="list-row variable-row">
        <Icon id={cv_icons[type]} size={17} />
        <span className="cloud-name">{name}</span>
        <DeleteButton name={name} data_report={cv_report(type, '删除')} remove={ask_first} />
        <RowButton
          icon={visible ? '#iconxianshi1' : '#iconyincang1'}
          label={`${text('variable/variable_panel/visible')}: ${name}`}
          class_name={visible ? 'optional' : undefined}
          data_report={cv_report(type, visible ? '隐藏' : '显示')}
          on_click={toggle}
        />
      </div>
    </li>
  );
}

/** The project's cloud variables or cloud lists, above the blocks that use them. The first type is the default. */
function CloudVariablePanelComponent({ title, types }: { title: string; types: [CVType, ...CVType[]] }) {
  const records = useAppSelector((state) => state.cloud_variable_state.records);
  const text = useText();
  // `filter` makes a new array, so `reverse` leaves the store's records as they are. The last
  // record of a type comes first: public a, private b, public c gives c, a under public and b
  // under private. Types with no records are dropped, so no heading stands over an empty list.
  const sections = types
    .map((type) => ({ type, rows: records.filter((record) => record.type === type).reverse() }))
    .filter(({ rows }) => rows.length > 0);
  // Both buttons pass the first type, also where the panel shows two. The tuple type of `types`
  // makes sure that there is one.
  const header = (
    <header>
      <LegacyButton
        type="dark"
        classnames="list-button"
        width={28}
        height={28}
        tooltip="cloud_variable/cloudserver"
        on_click={() => open_cloud_manager(types[0])}
      >
        <Icon id="#iconicon_yunfuwuqi" size={16} />
      </LegacyButton>
      <AddButton on_click={() => open_add_cloud_variable_dialog(types[0])}>{text(title)}</AddButton>
    </header>
  );
  // The header is handed over apart from the sections, and `has_items` tells the list whether any
  // section is left after the filtering.
  return (
    <ListPanel
      class_name="variable-panel cloud-panel"
      header={header}
      label={text(title)}
      has_items={sections.length > 0}
      reports={{ collapse: cv_report(types[0], '收起菜单'), expand: cv_report(types[0], '展开菜单') }}
    >
      {sections.map(({ type, rows }) => (
        <section key={type}>
          <h3>{text(HEADINGS[type])}</h3>
          <ul>
            {rows.map((cv, index) => (
              <LazyRow key={cv.id} index={index} className="variable-item">
                <CloudVariablePanelItem cv={cv} />
              </LazyRow>
            ))}
          </ul>
        </section>
      ))}
    </ListPanel>
  );
}

/**
 * The order counts: public variables stand above private ones, and a new variable starts as
 * public.
 */
export const CloudVariablePanel = () => (
  <CloudVariablePanelComponent title="cloud_variable" types={['public', 'private']} />
);
export const CloudListPanel = () => <CloudVariablePanelComponent title="cloud_list" types={['public_list']} />;
