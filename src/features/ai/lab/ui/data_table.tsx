import { useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { report_click } from '#app/reports/analytics.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { ask_to_remove_own } from '#ui_kit/dialogs/ask_before_removal.ts';
import { on_each_press } from '#ui_kit/double_click.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { lab_text } from '../../ai_text.ts';
import { class_color } from '../../charts/class_colors.ts';
import {
  is_used_row,
  MIN_ROWS,
  NO_ROWS,
  RANGE_CLASS_COUNT,
  RANGE_FEATURE_COUNT,
} from '../../lab_models/model_record.ts';
import { default_numbered_name } from '../names.ts';
import { show_lab_confirm, show_lab_notice } from '../notices.ts';
import * as edits from '../table_edits.ts';
import { useLab } from './lab_context.ts';
import { DeleteButton, is_delete_key, NamedItem } from './named_item.tsx';
import { TableRows } from './table_rows.tsx';
import { ValueCell } from './value_cell.tsx';

type Kind = 'classification' | 'feature';

const ask_to_delete = (kind: Kind, name: string, on_yes: () => void) =>
  show_lab_confirm({
    title: lab_text(`ai_lab/delete_${kind}`, { [kind]: name }),
    content: lab_text(`ai_lab/delete_${kind}_content`),
    yes: 'delete',
    is_dangerous: true,
    on_yes,
  });

const adding = {
  classification: { most: RANGE_CLASS_COUNT[1], refusal: 'ai_lab/at_most_4_classificaitons', report: 'AI2-添加分类' },
  feature: { most: RANGE_FEATURE_COUNT[1], refusal: 'ai_lab/at_most_4_features', report: 'AI2-添加特征' },
};

/** At the limit it is grey, and says why when it is pressed. */
function AddButton({ kind, names, on_add }: { kind: Kind; names: string[]; on_add(name: string): void }) {
  const { most, refusal, report } = adding[kind];
  const is_full = names.length >= most;
  const add = () => (is_full ? show_lab_notice(refusal) : on_add(default_numbered_name(lab_text(kind), names)));
  return (
    <ZuiButton type="secondary" size="sm" aria-disabled={is_full} dataReport={report} onClick={add}>
      <Icon id="#iconicon_add" size={12} />
      {lab_text(kind)}
    </ZuiButton>
  );
}

type DataTableProps = {
  /** Shows the first class that lacks data, and marks its empty cells. */
  is_marking: boolean;
  end_marking(): void;
  on_feature_added(): void;
};

/** A tab for each class, a column for each feature. */
export function AILabDataTable({ is_marking, end_marking, on_feature_added }: DataTableProps) {
  const { session, added_rows } = useLab();
  const { table } = session;
  const { classifications, features, data } = table;
  const [tab, set_tab] = useState(0);
  const [column, set_column] = useState<number>();
  const [is_editing, set_is_editing] = useState(false);
  const scroller = useRef<HTMLDivElement>(null);

  const lacking = is_marking && !is_editing ? edits.class_lacking_data(data) : -1;
  if (lacking >= 0 && lacking !== tab) set_tab(lacking);

  const rows = data[tab] ?? [];
  const [first_added, last_added] = added_rows[tab] ?? NO_ROWS;

  function change(changed: edits.Table) {
    end_marking();
    session.change_table(changed);
  }
  function add_row() {
    flushSync(() => change(edits.add_row(table, tab)));
    scroller.current?.scrollTo({ top: scroller.current.scrollHeight });
  }
  function delete_class(index: number) {
    if (tab >= index) set_tab(tab === index ? 0 : tab - 1);
    change(edits.del_classification(session.table, index));
  }

  const class_tab = (name: string, index: number) => (
    <div key={index} className={class_names('ai-lab-tab', index === tab && 'selected')}>
      <NamedItem
        name={name}
        names={classifications}
        is_selected={index === tab}
        on_select={() => {
          end_marking();
          set_tab(index);
        }}
        on_rename={(typed) => session.describe({ classifications: classifications.with(index, typed) })}
        on_delete={
          classifications.length > RANGE_CLASS_COUNT[0]
            ? () => ask_to_delete('classification', name, () => delete_class(index))
            : undefined
        }
      >
        <span className="ai-lab-swatch" style={{ background: class_color(index) }} />
      </NamedItem>
    </div>
  );

  const move = (id: string, left: number) => ({
    text: lab_text(id),
    disable: left < 0 || left >= features.length - 1,
    on_click: () => change(edits.swap_feature(table, left)),
  });
  const delete_feature = (index: number) => change(edits.del_feature(session.table, index));
  const feature_head = (name: string, index: number) => (
    <div key={index} className={class_names(index === column && 'selected')}>
      <NamedItem
        name={name}
        names={features}
        is_selected={index === column}
        menu={[move('ai_lab/move_to_left', index - 1), move('ai_lab/move_to_right', index)]}
        on_select={() => set_column(index)}
        on_leave={() => set_column(undefined)}
        on_rename={(typed) => {
          session.describe({ features: features.with(index, typed) });
          report_click('AI2-修改特征名称');
        }}
        on_delete={
          features.length > RANGE_FEATURE_COUNT[0]
            ? () => ask_to_delete('feature', name, () => delete_feature(index))
            : undefined
        }
      />
    </div>
  );

  function row_cells(row: number) {
    const can_delete = rows.length > MIN_ROWS;
    const remove_now = () => change(edits.del_row(session.table, tab, row));
    const remove = () => (is_used_row(rows[row] ?? []) ? ask_to_remove_own(`#${row + 1}`)(remove_now) : remove_now());
    return (
      <>
        <div className={class_names('index', row >= first_added && row <= last_added && 'added')}>
          <button
            type="button"
            className="ai-lab-item"
            tabIndex={-1}
            onKeyDown={(event) => can_delete && is_delete_key(event) && remove()}
          >
            {row + 1}
          </button>
          {can_delete && <DeleteButton name={String(row + 1)} report="AI2-删除数据行" on_click={remove} />}
        </div>
        {rows[row]?.map((cell, feature) => (
          <ValueCell
            // biome-ignore lint/suspicious/noArrayIndexKey: a cell is its place
            key={feature}
            session={session}
            place={{ class_index: tab, row, feature }}
            cell={cell}
            label={`${features[feature]} ${row + 1}`}
            class_name={class_names(
              feature === column && 'selected',
              is_marking && row < MIN_ROWS && cell === '' && 'missing',
            )}
            on_editing={set_is_editing}
          />
        ))}
      </>
    );
  }

  return (
    <div className="ai-lab-sheet ai-lab-card">
      <div className="ai-lab-tabs">
        {classifications.map(class_tab)}
        <AddButton
          kind="classification"
          names={classifications}
          on_add={(name) => {
            change(edits.add_classification(table, name));
            set_tab(classifications.length);
          }}
        />
        <hr />
        <AddButton
          kind="feature"
          names={features}
          on_add={(name) => {
            change(edits.add_feature(table, name));
            on_feature_added();
          }}
        />
      </div>
      <TableRows
        key={tab}
        scroller={scroller}
        head={
          <>
            <div className="index">#</div>
            {features.map(feature_head)}
          </>
        }
        count={rows.length}
        row={row_cells}
      />
      <button
        type="button"
        className="ai-lab-add-row"
        aria-label={`+ ${lab_text('data')}`}
        data-report-click="AI2-添加数据行"
        {...on_each_press(add_row)}
      >
        <Icon id="#iconicon_add" size={14} />
      </button>
    </div>
  );
}
