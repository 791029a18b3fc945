import { type MouseEvent, useRef, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { lab_text } from '../../ai_text.ts';
import { type Cell, RANGE_CLASS_COUNT, RANGE_FEATURE_COUNT } from '../../lab_models/model_record.ts';
import { default_numbered_name } from '../names.ts';
import { show_lab_confirm, show_lab_notice } from '../notices.ts';
import { add_classification, type Table } from '../table_edits.ts';
import { type ColumnChoice, import_table, with_unique_classes } from '../table_import.ts';
import { BackButton, NameField, NextButton, open_menu_below } from './controls.tsx';
import { useLab } from './lab_context.ts';
import { TableRows } from './table_rows.tsx';

/** A data set or a spreadsheet. All rows have the same length. */
export type ImportSource = { name: string; rows: Cell[][] };

const NO_COLUMN = -1;
const GREYED = { opacity: 0.4 };

const refuse = (title: string, content: string) =>
  show_lab_confirm({ title: lab_text(title), content: lab_text(content), yes: 'ai_lab/cannot_add_data_confirm' });

/** The menu stays open for another choice. */
function refuse_choice(event: MouseEvent, notice: string) {
  event.stopPropagation();
  show_lab_notice(notice);
}

function ask_to_import(rows: Cell[][], choice: ColumnChoice, take: (table: Table) => void) {
  report_click('AI2-确定使用');
  const { table, has_dropped_data } = import_table(rows, choice);
  const names = table.classifications;
  const [fewest, most] = RANGE_CLASS_COUNT;
  if (names.length === 0) return refuse('cannot_add_data', 'import_file_contains_no_legal_data');
  if (names.length > most)
    return refuse('ai_lab/add_data_fail_due_to_classification_maxium', 'max_feature_length_exceed');
  show_lab_confirm({
    title: lab_text('add_data'),
    content: lab_text('adding_classes', { classifications: ` ${names.join(', ')}` }),
    yes: 'confirm',
    on_yes() {
      const another = default_numbered_name(lab_text('classification'), names);
      take(names.length < fewest ? add_classification(table, another) : with_unique_classes(table));
      if (has_dropped_data) show_lab_notice('invalid_data_deleted');
    },
  });
}

type ImportPageProps = { source: ImportSource; on_back(): void; on_done(): void };

/** Lets the user say which columns are features and which holds the class. */
export function AILabImportPage({ source: { name, rows }, on_back, on_done }: ImportPageProps) {
  const { session } = useLab();
  const [choice, set_choice] = useState<ColumnChoice>({ features: [], class_column: NO_COLUMN });
  const scroller = useRef<HTMLDivElement>(null);
  const { features, class_column } = choice;
  const columns = [...(rows[0]?.keys() ?? [])];
  const is_ready = features.length > 0 && class_column !== NO_COLUMN;
  const is_chosen = (column: number) => column === class_column || features.some((one) => one.column === column);

  const take = (table: Table) => {
    session.change_table(table);
    on_done();
  };
  return (
    <>
      <div className="ai-lab-bar">
        <BackButton label="cancel_add" on_click={on_back} />
        <h3>{name}</h3>
        <NextButton
          label="confirm_add"
          obstacle={is_ready ? undefined : 'ai_lab/at_least_1_feature_and_1_classification'}
          on_click={() => is_ready && ask_to_import(rows, choice, take)}
        />
      </div>
      <div className="ai-lab-sheet ai-lab-card">
        <TableRows
          scroller={scroller}
          head={columns.map((column) => (
            <ColumnHead key={column} column={column} choice={choice} on_change={set_choice} />
          ))}
          count={rows.length}
          row={(index) =>
            columns.map((column) => (
              <span key={column} className={is_chosen(column) ? undefined : 'unused'}>
                {rows[index]?.[column]}
              </span>
            ))
          }
        />
      </div>
    </>
  );
}

type ColumnHeadProps = { column: number; choice: ColumnChoice; on_change(choice: ColumnChoice): void };

function ColumnHead({ column, choice: { features, class_column }, on_change }: ColumnHeadProps) {
  const feature = features.find((one) => one.column === column);
  const is_class = column === class_column;
  const names = features.map(({ name }) => name);
  const cleared = {
    features: features.filter((one) => one !== feature),
    class_column: is_class ? NO_COLUMN : class_column,
  };
  const no_more_features = !feature && features.length >= RANGE_FEATURE_COUNT[1];
  const no_more_classes = !is_class && class_column !== NO_COLUMN;

  function make_feature(event: MouseEvent) {
    if (no_more_features) return refuse_choice(event, 'ai_lab/feature_maxmiun');
    const name = default_numbered_name(lab_text('feature'), names);
    if (!feature) on_change({ ...cleared, features: [...features, { name, column }] });
  }
  function make_class(event: MouseEvent) {
    if (no_more_classes) refuse_choice(event, 'ai_lab/classification_maxmiun');
    else on_change({ ...cleared, class_column: column });
  }
  const rename = (name: string) =>
    on_change({ class_column, features: features.map((one) => (one === feature ? { name, column } : one)) });

  const is_chosen = is_class || feature !== undefined;
  const show_menu = (event: MouseEvent) =>
    open_menu_below(event, [
      {
        text: lab_text('feature'),
        checked: feature !== undefined,
        style: no_more_features ? GREYED : undefined,
        data_report: 'AI2-选择特征',
        on_click: make_feature,
      },
      {
        text: lab_text('classification'),
        checked: is_class,
        style: no_more_classes ? GREYED : undefined,
        data_report: 'AI2-选择分类',
        on_click: make_class,
      },
      is_chosen && 'divider',
      is_chosen && {
        text: lab_text('ai_lab/clear_selection'),
        data_report: 'AI2-清空选择',
        on_click: () => on_change(cleared),
      },
    ]);

  const arrow = <Icon id="#iconicon-dropdown" size={14} />;
  return (
    <div className={is_chosen ? 'selected' : 'unused'}>
      {feature ? (
        <>
          <NameField name={feature.name} label={lab_text('feature')} taken={names} on_done={rename} />
          <button
            type="button"
            className="ai-lab-sign"
            aria-label={feature.name}
            aria-haspopup="menu"
            onClick={show_menu}
          >
            {arrow}
          </button>
        </>
      ) : (
        <button type="button" className="ai-lab-item" aria-haspopup="menu" onClick={show_menu}>
          {lab_text(is_class ? 'classification' : 'ai_lab/unselected')}
          {arrow}
        </button>
      )}
    </div>
  );
}
