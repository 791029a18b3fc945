/** Nobody sees this panel: the toolbox no longer has its category. Older projects keep the matrices that they have. */
import './matrix_panel.css';
import { useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { choose_files } from '#app/utils/choose_files.ts';
import { clear_references } from '#blocks/engine/references/block_references.ts';
import { refresh_toolbox_selection } from '#blocks/toolbox/toolbox_builder.ts';
import { ask_to_remove } from '#document/references/ask_to_remove.ts';
import { show_snackbar } from '#ui_kit/notices/snackbar_state.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { ask_sheet_worker } from '../data/ask_sheet_worker.ts';
import { PanelHeader } from '../widgets/panel_header.tsx';
import { matrix_manager } from './matrix_manager.ts';
import { shared_matrices } from './shared_matrices.ts';

const refuse = (reason: 'format_error' | 'file_error') =>
  void app_store.dispatch(
    show_snackbar({
      title: `matrix_dialog/${reason}_title`,
      content: `matrix_dialog/${reason}_content`,
      type: 'common',
    }),
  );

async function add_matrix([file]: File[]) {
  if (!file) return;
  if (!/\.xlsx?$/.test(file.name)) return refuse('format_error');
  const sheet = await ask_sheet_worker(file, 'sheet').catch(() => refuse('file_error'));
  if (!sheet) return;
  matrix_manager.add_file(file.name, sheet);
  shared_matrices.share();
  refresh_toolbox_selection();
  app_store.dispatch(show_toast({ content: 'martix_dialog/upload_success', type: 'notice' }));
}

function delete_matrix(id: string) {
  matrix_manager.delete_matrix(id);
  shared_matrices.share();
  clear_references(id, 'matrix');
}

/** The project's matrices, the newest first, above the classifier's blocks. */
export function AiPanelComponent() {
  const matrices = useAppSelector((state) => state.ai_state.matrices);
  const [is_expanded, set_is_expanded] = useState(true);
  const text = useText();
  return (
    <>
      <PanelHeader
        tooltip="ai_panel/file_notice"
        data_report="AI-添加矩阵"
        on_add={() => choose_files('.xlsx, .xls', add_matrix, false)}
      >
        <button
          type="button"
          aria-expanded={is_expanded}
          data-report-click={is_expanded ? 'AI-收起管理' : 'AI-展开管理'}
          onClick={() => set_is_expanded(!is_expanded)}
        >
          {text('ai_panel/matrix_count')}：{matrices.length}
          <Icon id={is_expanded ? '#iconshangla' : '#iconxiala'} size={14} />
        </button>
      </PanelHeader>
      <ul className="matrix-list" hidden={!is_expanded}>
        {matrices.toReversed().map(({ id, name }) => (
          <li key={id}>
            <Icon id="#iconicon_AI" size={16} />
            <span>{name}</span>
            <LegacyButton
              type="dark4"
              width={28}
              height={28}
              tooltip="ai_lab/delete"
              data_report="AI-删除矩阵"
              on_click={() => ask_to_remove('matrix', { id, name }, true)(() => delete_matrix(id))}
            >
              <Icon id="#icondelete1" size={16} />
            </LegacyButton>
          </li>
        ))}
      </ul>
    </>
  );
}
