/*
 * Frames the two panes for creating and opening a project as tabs. The stored entry decides which
 * tab is shown first, and the configuration decides which tabs are offered. Changing tabs requires
 * a signed-in user; for others the dialog closes, asks them to sign in and reopens on the chosen
 * tab.
 */
import '#features/cloud/works/work_lists.css';
import './examples.css';
import { useState } from 'react';
import { ask_to_sign_in } from '#app/ask_to_sign_in.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { CreateProjectPane } from './create_project_pane.tsx';
import { type ExampleDialogEntry, get_example_dialog_entry, set_example_dialog_entry } from './example_dialog_entry.ts';
import { close_example_dialog } from './open_example.ts';
import { OpenProjectPane } from './open_project_pane.tsx';

/**
 * `entry` identifies the tab, while `feature` is the key in the interface configuration that makes
 * it available.
 */
const TABS = [
  { entry: 'file-new', feature: 'new_file', label: 'create_project', report: '新建', Pane: CreateProjectPane },
  { entry: 'file-open', feature: 'open_file', label: 'open_project', report: '打开', Pane: OpenProjectPane },
] as const;

/** Where a project is created or opened. A pane that has been shown keeps its lists. */
export function ExampleDialogComponent() {
  const text = useText();
  const ui_cfg = useAppSelector((state) => state.common_state.ui_cfg);
  const is_login = useAppSelector((state) => state.userinfo_state.is_login);
  // The function is passed uncalled, so React reads the stored entry on mount only.
  const [shown, set_shown] = useState(get_example_dialog_entry);
  // Until the first switch just the shown pane is mounted, which spares the other one's loading.
  // Afterwards both stay mounted and one is hidden.
  const [has_switched, set_switched] = useState(false);

  async function choose(entry: ExampleDialogEntry) {
    if (entry === shown) return;
    if (is_login) {
      // The stored entry is left alone, so usage reports go on naming the entry the dialog was
      // opened with.
      set_shown(entry);
      set_switched(true);
    } else {
      close_example_dialog();
      if (!(await ask_to_sign_in())) return;
      // Must come before the dialog is shown again, because its first render takes the tab from
      // here.
      set_example_dialog_entry(entry);
      app_store.dispatch(show_dialog({ dialog_type: 'example' }));
    }
  }
  return (
    <DialogFrame class_name="work-list example-dialog" is_window close_btn on_request_close={close_example_dialog}>
      <div className="example-tabs" role="tablist">
        {TABS.filter(({ feature }) => ui_cfg?.[feature]).map(({ entry, label, report }) => (
          <button
            key={entry}
            type="button"
            role="tab"
            aria-selected={entry === shown}
            data-report-click={`作品弹窗-切换到${report}作品`}
            onClick={() => choose(entry)}
          >
            {text(`project_dialog/${label}`)}
          </button>
        ))}
      </div>
      {TABS.filter(({ entry }) => has_switched || entry === shown).map(({ entry, Pane }) => (
        <div key={entry} className="example-pane" role="tabpanel" hidden={entry !== shown}>
          <Pane />
        </div>
      ))}
    </DialogFrame>
  );
}
