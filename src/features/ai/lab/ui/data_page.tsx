import { type RefObject, useEffect, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { choose_files } from '#app/utils/choose_files.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { lab_text } from '../../ai_text.ts';
import { ask_sheet_worker } from '../../data/ask_sheet_worker.ts';
import { MAX_COLUMNS, MAX_ROWS, TableTooLarge } from '../../data/sheet.ts';
import { show_lab_notice } from '../notices.ts';
import { class_lacking_data } from '../table_edits.ts';
import { Footer, NextButton } from './controls.tsx';
import { AILabDataTable } from './data_table.tsx';
import type { ImportSource } from './import_page.tsx';
import { useLab } from './lab_context.ts';

/** The table of a chosen file. The user is told when there is none, unless the reading has been aborted. */
async function read_table_file(file: File, signal: AbortSignal): Promise<ImportSource | undefined> {
  if (!/\.(csv|xlsx?)$/i.test(file.name)) return show_lab_notice('upload_error', 'error');
  try {
    const rows = await ask_sheet_worker(file, 'rows', signal);
    if (rows.length > 0) return { name: file.name, rows };
  } catch (error) {
    if (signal.aborted) return undefined;
    const limits = { rows: MAX_ROWS, columns: MAX_COLUMNS };
    // The reader's code could not be loaded.
    if (error instanceof Event) return show_error_toast('bad_network_notice');
    if (error instanceof TableTooLarge) return show_lab_notice('ai_lab/table_too_large', 'error', limits);
  }
  return show_lab_notice('ai_lab/invalid_file_data', 'error');
}

type DataPageProps = {
  /** The first added feature of an opening of the lab comes with a notice. */
  has_added_feature: RefObject<boolean>;
  on_data_sets(): void;
  on_import(source: ImportSource): void;
  on_save(): void;
  on_train(): void;
};

export function AILabDataPage({ has_added_feature, on_data_sets, on_import, on_save, on_train }: DataPageProps) {
  const { data } = useLab();
  const [is_marking, set_is_marking] = useState(false);
  const is_ready = class_lacking_data(data) < 0;

  const [reading, set_reading] = useState<AbortController>();
  useEffect(() => () => reading?.abort(), [reading]);

  async function read_file(file: File) {
    const controller = new AbortController();
    set_reading(controller);
    const source = await read_table_file(file, controller.signal);
    set_reading(undefined);
    if (source) on_import(source);
  }
  const choose_file = () => choose_files('.csv,.xlsx,.xls', ([file]) => file && read_file(file), false);
  function train() {
    if (!is_ready) return set_is_marking(true);
    report_click('AI2-训练');
    on_train();
  }
  function tell_of_new_feature() {
    if (!has_added_feature.current) show_lab_notice('new_feature_notice');
    has_added_feature.current = true;
  }
  return (
    <>
      <div className="ai-lab-bar">
        <ZuiButton type="secondary" dataReport="AI2-添加数据集" onClick={on_data_sets}>
          <Icon id="#iconicon_list" size={18} />
          {lab_text('add_data_set')}
        </ZuiButton>
        <ZuiButton type="secondary" dataReport="AI2-导入数据" disable={reading !== undefined} onClick={choose_file}>
          <Icon id={reading ? '#iconiconloading' : '#iconicon-import'} size={18} auto_rotate={reading !== undefined} />
          {lab_text(reading ? 'ai_lab/reading_table' : 'import_data')}
        </ZuiButton>
      </div>
      <AILabDataTable
        is_marking={is_marking}
        end_marking={() => set_is_marking(false)}
        on_feature_added={tell_of_new_feature}
      />
      <Footer tip="edit_data_tips">
        <ZuiButton type="secondary" dataReport="AI2-保存并退出" onClick={on_save}>
          {lab_text('ai_lab/save_and_exit')}
        </ZuiButton>
        <NextButton label="train" obstacle={is_ready ? undefined : 'data_insufficient_notice'} on_click={train} />
      </Footer>
    </>
  );
}
