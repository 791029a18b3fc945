/*
 * Offers a local file as the first card, followed by the user's works in a `WorkBrowser`. A click
 * on a work is reported and passed to `open_work`.
 */
import { report_click } from '#app/reports/analytics.ts';
import { open_work } from '#features/cloud/works/open_work.ts';
import { WorkBrowser } from '#features/cloud/works/work_browser.tsx';
import { CollLabel, WorkCard } from '#features/cloud/works/work_card.tsx';
import type { WorkListItem } from '#features/cloud/works/work_list_api.ts';
import { choose_project_file } from '#files/load/choose_project_file.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { entry_report_name } from './example_dialog_entry.ts';
import { close_example_dialog } from './open_example.ts';

/**
 * The report names the menu entry that opened the dialog, which can differ from the tab now shown.
 */
function open(work: WorkListItem) {
  report_click(`作品弹窗-(${entry_report_name()})打开作品`);
  open_work('example', work);
}

/** A file of this computer, and the user's works. */
export function OpenProjectPane() {
  const text = useText();
  // Wrapped in a list item because it is handed to the browser as its `first_card`. The chooser
  // receives the closing of the dialog as a callback, so the click itself does not close it.
  const local_file_card = (
    <li>
      <button
        type="button"
        className="start-card"
        data-report-click="作品弹窗-打开本地作品"
        onClick={() => choose_project_file(close_example_dialog)}
      >
        <Icon id="#iconopen_local_file" size={32} />
        <b>{text('project/local_project')}</b>
        <small>{text('project/import_local_project')}</small>
      </button>
    </li>
  );
  // The cards get an empty list of actions, so here a work is there to be opened, not managed.
  return (
    <WorkBrowser
      report_prefix="作品弹窗"
      version_report="打开作品-版本选择"
      first_card={local_file_card}
      card_of={(work) => (
        <WorkCard key={work.id} work={work} actions={[]} on_click={() => open(work)}>
          <CollLabel work={work} />
        </WorkCard>
      )}
    />
  );
}
