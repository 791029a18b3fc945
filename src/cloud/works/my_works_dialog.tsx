import { type MouseEvent, useEffect, useRef, useState } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { CollRole } from '#coll';
import { strip_name_chars } from '#document/naming/name_rules.ts';
import { action_set_project_state } from '#document/project_state.ts';
import { ZuiInput } from '#ui_kit/inputs/zui_input.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { show_toast } from '#ui_kit/notices/toast_state.ts';
import { CommonDropDownButton, DialogFrame, Icon } from '#ui_kit/ui_kit_index.ts';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { open_work } from './open_work.ts';
import { PlaceholderImage } from './placeholder_image.tsx';
import { useWorkList } from './use_work_list.ts';
import { WorkCard } from './work_card.tsx';
import {
  change_work,
  PublishedStatus,
  type WorkFilter,
  type WorkListItem,
  WorkVersionFilter,
} from './work_list_api.ts';

const DIALOG = 'app_manage_project';
const TEXTS = 'dialog/app_manage_project_dialog';
const PAGE_SIZE = 11;
const SEARCH_DEBOUNCE = 700;

const TABS = [
  { status: PublishedStatus.All, label: 'project_dialog/all', report: '全部' },
  { status: PublishedStatus.Published, label: 'project_dialog/published', report: '已发布' },
  { status: PublishedStatus.UnPublished, label: 'project_dialog/unpublished', report: '未发布' },
];
const VERSIONS = new Map<number, string>([
  [WorkVersionFilter.ALL, 'manage_project/all_version'],
  [WorkVersionFilter.TV4, 'manage_project/version_4'],
  [WorkVersionFilter.TV3, 'manage_project/version_3'],
]);
const CHANGES = {
  delete: (id: unknown) =>
    change_work('DELETE', `${get_client_config().creation_api}/tavlon/common/work/${id}/temporarily`),
  unpublish: (id: unknown) =>
    change_work('PUT', `${get_client_config().api.host_community}/web/works/r2/unpublish/${id}`),
};

const report_name = (name: string) => `客户端我的作品弹窗-${name}`;
const tell_failure = (content: string) => app_store.dispatch(show_toast({ content, type: 'error' }));

function MyWorkCard({ work, refresh }: { work: WorkListItem; refresh(): void }) {
  const text = useText();
  const is_owner = !work.is_coll_work || work.role === CollRole.Author;
  const [is_draft, is_published] = [work.published_status === 0, work.published_status === 1];

  function ask_before(change: keyof typeof CHANGES) {
    const close = () => app_store.dispatch(close_dialog({ dialog_type: 'confirm' }));
    async function confirm() {
      if (!(await CHANGES[change](work.id))) return void tell_failure(`${TEXTS}/${change}_confirm/fail`);
      if (change === 'unpublish' && String(work.id) === app_store.get_state().project_state.work_id)
        app_store.dispatch(action_set_project_state({ published_status: 0 }));
      close();
      setTimeout(refresh, 500);
    }
    const confirm_dialog_setting = {
      title: 'confirm_dialog/hint',
      tip: text(`${TEXTS}/${change}_confirm`, { work_name: work.name }),
      disable_intl: true,
      btn_left: { text: 'common/cancel', callback: close },
      btn_right: { text: 'common/confirm', callback: confirm },
    };
    app_store.dispatch(set_dialog_props({ confirm_dialog_setting }));
    app_store.dispatch(show_dialog({ dialog_type: 'confirm' }));
  }
  const action = (name: string, icon: string, on_click: () => void) => ({
    tooltip: `${TEXTS}/${name}`,
    icon: `#iconicn_project_${icon}`,
    on_click,
  });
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
      {work.is_coll_work && (
        <span className={is_owner ? 'work-card-label of-author' : 'work-card-label'}>
          {is_owner && <Icon id="#iconicn_team" size={12} />}
          {text('coll/collaboration')}
        </span>
      )}
      {is_published && <span className="work-card-label published">已发布</span>}
    </WorkCard>
  );
}

/** The user's cloud works, with tabs, a version filter and a search. */
export function AppManageProjectComponent() {
  const text = useText();
  const [filter, set_filter] = useState<WorkFilter>({
    published_status: PublishedStatus.All,
    version_no: WorkVersionFilter.ALL,
  });
  const [search_keyword, set_search_keyword] = useState('');
  const search_timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(search_timer.current), []);
  const { works, on_scroll } = useWorkList({
    url: `${get_client_config().creation_api}/tavlon/r2/work/ide/list`,
    page_size: PAGE_SIZE,
    filter,
    on_failure: () => tell_failure('bad_network_notice'),
  });

  function choose(choice: Partial<WorkFilter>) {
    clearTimeout(search_timer.current);
    set_search_keyword('');
    set_filter({ ...filter, name: undefined, ...choice });
  }
  function search(typed: string) {
    set_search_keyword(typed);
    clearTimeout(search_timer.current);
    const name = strip_name_chars(typed);
    if (typed && !name) return;
    search_timer.current = setTimeout(() => {
      set_filter({ ...filter, name: name || undefined, version_no: WorkVersionFilter.ALL });
      report_click(report_name('搜索作品'));
    }, SEARCH_DEBOUNCE);
  }
  const version_no = search_keyword ? WorkVersionFilter.ALL : filter.version_no;
  function show_versions({ currentTarget }: MouseEvent) {
    const { left, bottom } = currentTarget.getBoundingClientRect();
    const menu_items = [...VERSIONS].map(([version, label]) => ({
      text: label,
      checked: version === version_no,
      data_report: report_name('版本选择'),
      on_click: () => choose({ version_no: version }),
    }));
    app_store.dispatch(show_context_menu({ x: left, y: bottom + 5, menu_items }));
  }

  return (
    <DialogFrame
      class_name="work-list"
      close_btn
      on_request_close={() => app_store.dispatch(close_dialog({ dialog_type: DIALOG }))}
    >
      <h2>{text('manage_project/my_project')}</h2>
      <div className="work-list-bar">
        <CommonDropDownButton height={28} value={VERSIONS.get(version_no)} on_click={show_versions} />
        <div role="tablist">
          {TABS.map(({ status, label, report }) => (
            <button
              key={status}
              type="button"
              role="tab"
              aria-selected={status === filter.published_status}
              data-report-click={report_name(report)}
              onClick={() => status !== filter.published_status && choose({ published_status: status })}
            >
              {text(label)}
            </button>
          ))}
        </div>
        <ZuiInput
          size="sm"
          value={search_keyword}
          maxLength={20}
          placeholder={text('project/search_projects')}
          iconsPrefix={[{ img: '#iconicon-search', size: 14 }]}
          clearBtn
          clearLabel={text(sign_names.clear)}
          onChange={(event) => search(event.currentTarget.value)}
        />
      </div>
      {works?.length === 0 && filter.name ? (
        <PlaceholderImage text={text('open_project/empty_notice')} />
      ) : (
        <ul className="work-list-cards" onScroll={on_scroll}>
          {works?.map((work) => (
            <MyWorkCard key={work.id} work={work} refresh={() => set_filter((same) => ({ ...same }))} />
          ))}
        </ul>
      )}
    </DialogFrame>
  );
}
