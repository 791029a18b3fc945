/*
 * Shows the user's cloud works in a dialog and decides what may be done with each. WorkBrowser
 * fetches and filters the list, and calls back for a card per work. The card picks its actions
 * from the published status and the user's role, and hands opening and publishing to open_work.
 * Deleting and unpublishing ask first, then call the server, and on success have the browser fetch
 * its list again.
 */
import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { CollRole } from '#coll';
import { action_set_project_state } from '#document/project_state.ts';
import { close_confirm, show_confirm } from '#ui_kit/dialogs/show_confirm.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { open_work } from './open_work.ts';
import { WorkBrowser } from './work_browser.tsx';
import { CollLabel, WorkCard } from './work_card.tsx';
import { change_work, type WorkListItem } from './work_list_api.ts';

const DIALOG = 'app_manage_project';
const REPORT_PREFIX = '客户端我的作品弹窗';
const TEXTS = 'dialog/app_manage_project_dialog';

/**
 * The keys are also parts of the text keys for the question and its failure, so a new change needs
 * texts of the same name.
 */
const CHANGES = {
  delete: (id: unknown) =>
    change_work('DELETE', `${get_client_config().creation_api}/tavlon/common/work/${id}/temporarily`),
  unpublish: (id: unknown) =>
    change_work('PUT', `${get_client_config().api.host_community}/web/works/r2/unpublish/${id}`),
};

function MyWorkCard({ work, refresh }: { work: WorkListItem; refresh(): void }) {
  const text = useText();
  // A work that is not shared counts as the user's own whatever its role; in a shared one only the
  // author may publish, edit, unpublish or delete.
  const is_owner = !work.is_coll_work || work.role === CollRole.Author;
  // Any other status sets neither flag, and the card then has no actions, though a click on it
  // still opens the work.
  const [is_draft, is_published] = [work.published_status === 0, work.published_status === 1];

  function ask_before(change: keyof typeof CHANGES) {
    async function confirm() {
      // Another question may be open by the time the server answers.
      close_confirm();
      // A refused change ends here, with neither the open project's state nor the list touched.
      if (!(await CHANGES[change](work.id))) return show_error_toast(`${TEXTS}/${change}_confirm/fail`);
      // The open project may be the very work that was unpublished, so its status has to follow.
      // The id is made a string first, since a number 42 would never equal '42'.
      if (change === 'unpublish' && String(work.id) === app_store.get_state().project_state.work_id)
        app_store.dispatch(action_set_project_state({ published_status: 0 }));
      // The refresh empties the list and starts it from the first page, with the same tab, version
      // and search.
      setTimeout(refresh, 500);
    }
    show_confirm({
      title: 'confirm_dialog/hint',
      tip: text(`${TEXTS}/${change}_confirm`, { work_name: work.name }),
      disable_intl: true,
      btn_left: { text: 'common/cancel', callback: close_confirm },
      btn_right: {
        text: 'common/confirm',
        type: change === 'delete' ? 'danger' : undefined,
        callback: confirm,
      },
    });
  }
  const action = (name: string, icon: string, on_click: () => void) => ({
    tooltip: `${TEXTS}/${name}`,
    icon: `#iconicn_project_${icon}`,
    on_click,
  });
  // The publishing step follows only if the work did open and has a version; one without a version
  // is just opened.
  const publish = () => open_work(DIALOG, work, true);
  return (
    <WorkCard
      work={work}
      on_click={() => open_work(DIALOG, work)}
      actions={[
        is_draft && is_owner && action('publish', 'publish', publish),
        is_draft && is_owner && action('delete', 'delete', () => ask_before('delete')),
        is_published && action('open', 'link', () => open_url(`${get_client_config().community}/work/${work.id}`)),
        is_published && is_owner && action('edit_publish', 'modify', publish),
        is_published && is_owner && action('unpublish', 'unpublish', () => ask_before('unpublish')),
      ]}
    >
      <CollLabel work={work} />
      {is_published && <span className="work-card-label published">已发布</span>}
    </WorkCard>
  );
}

/** The user's cloud works, to open, publish or delete. */
export function AppManageProjectComponent() {
  const text = useText();
  return (
    <DialogFrame
      class_name="work-list"
      is_window
      title={text('manage_project/my_project')}
      close_btn
      on_request_close={() => app_store.dispatch(close_dialog({ dialog_type: DIALOG }))}
    >
      <WorkBrowser
        report_prefix={REPORT_PREFIX}
        version_report={`${REPORT_PREFIX}-版本选择`}
        card_of={(work, refresh) => <MyWorkCard key={work.id} work={work} refresh={refresh} />}
      />
    </DialogFrame>
  );
}
