/*
 * Lets the user narrow a list of cloud works by tab, version or name, and draws it with cards that
 * the caller supplies. All choices end in one filter object, and each new object makes useWorkList
 * drop its pages and fetch from the start. Typed text is held apart from the filter, because it
 * shows at once while the filter waits for a pause. Tabs and versions take effect immediately and
 * end a search.
 */
import { type MouseEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { to_usual_width } from '#app/utils/texts.ts';
import { strip_name_chars } from '#document/naming/name_rules.ts';
import { ZuiInput } from '#ui_kit/inputs/zui_input.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { below } from '#ui_kit/menus/menu_place.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { CommonDropDownButton } from '#ui_kit/ui_kit_index.ts';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { PlaceholderImage } from './placeholder_image.tsx';
import { useWorkList } from './use_work_list.ts';
import { PublishedStatus, type WorkFilter, type WorkListItem, WorkVersionFilter } from './work_list_api.ts';

const PAGE_SIZE = 11;
/**
 * If a page of 11 brings only 5 works, the next is fetched at once; with 4 more the round has 9
 * and stops. An empty page or the end of the list also stops it.
 */
const LEAST_PER_ROUND = 8;
const SEARCH_DEBOUNCE = 700;

const TABS = [
  { status: PublishedStatus.All, label: 'project_dialog/all', report: '全部' },
  { status: PublishedStatus.Published, label: 'project_dialog/published', report: '已发布' },
  { status: PublishedStatus.UnPublished, label: 'project_dialog/unpublished', report: '未发布' },
];
/**
 * The order here is the order of the menu, and the same map gives the button its label.
 */
const VERSIONS = new Map<number, string>([
  [WorkVersionFilter.ALL, 'manage_project/all_version'],
  [WorkVersionFilter.TV4, 'manage_project/version_4'],
  [WorkVersionFilter.TV3, 'manage_project/version_3'],
]);

type WorkBrowserProps = {
  /** What the names of its usage reports begin with, and the name for the choice of a version. */
  report_prefix: string;
  version_report: string;
  /** Stands before the works, except in a search. */
  first_card?: ReactNode;
  /**
   * Calling refresh fetches the list again under the present filter. The caller must set a key on
   * the card, as the cards are put straight into a list.
   */
  card_of(work: WorkListItem, refresh: () => void): ReactNode;
};

/** The user's cloud works, with tabs, a version filter and a search. */
export function WorkBrowser({ report_prefix, version_report, first_card, card_of }: WorkBrowserProps) {
  const text = useText();
  const [filter, set_filter] = useState<WorkFilter>({
    published_status: PublishedStatus.All,
    version_no: WorkVersionFilter.ALL,
  });
  const [search_keyword, set_search_keyword] = useState('');
  const search_timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // A search still waiting when the browser goes away must not run or be reported.
  useEffect(() => () => clearTimeout(search_timer.current), []);
  const { works, on_scroll } = useWorkList({
    url: `${get_client_config().creation_api}/tavlon/r2/work/ide/list`,
    page_size: PAGE_SIZE,
    least_per_round: LEAST_PER_ROUND,
    filter,
    on_failure: () => show_error_toast('bad_network_notice'),
  });

  function choose(choice: Partial<WorkFilter>) {
    // A waiting search holds the filter from when it was typed, and would undo this choice if it
    // still ran.
    clearTimeout(search_timer.current);
    set_search_keyword('');
    // The name is dropped and the choice laid over the rest, so a new tab keeps the version and a
    // new version keeps the tab.
    set_filter({ ...filter, name: undefined, ...choice });
  }
  function search(typed: string) {
    set_search_keyword(typed);
    clearTimeout(search_timer.current);
    // As a work's own name is cleaned.
    const name = strip_name_chars(to_usual_width(typed), '.');
    // Text of which nothing is left after cleaning starts no search, and the list stays as it is.
    // Emptied text goes on, and its undefined name brings the whole list back.
    if (typed && !name) return;
    search_timer.current = setTimeout(() => {
      // A search covers all versions but stays within the chosen tab.
      set_filter({ ...filter, name: name || undefined, version_no: WorkVersionFilter.ALL });
      report_click(`${report_prefix}-搜索作品`);
    }, SEARCH_DEBOUNCE);
  }
  // The button follows the typed text, not the filter. With version 3 chosen, the first letter
  // already makes it read as all versions, 700 ms before the filter changes.
  const version_no = search_keyword ? WorkVersionFilter.ALL : filter.version_no;
  function show_versions({ currentTarget }: MouseEvent) {
    const menu_items = [...VERSIONS].map(([version, label]) => ({
      text: label,
      checked: version === version_no,
      data_report: version_report,
      on_click: () => choose({ version_no: version }),
    }));
    app_store.dispatch(show_context_menu({ ...below(currentTarget, 5), menu_items }));
  }

  return (
    <>
      <div className="work-list-bar">
        <CommonDropDownButton height={28} value={VERSIONS.get(version_no)} on_click={show_versions} />
        <div role="tablist">
          {TABS.map(({ status, label, report }) => (
            <button
              key={status}
              type="button"
              role="tab"
              aria-selected={status === filter.published_status}
              data-report-click={`${report_prefix}-${report}`}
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
      {works?.length === 0 && (filter.name || !first_card) ? (
        <PlaceholderImage text={text(filter.name ? 'open_project/empty_notice' : 'project/no_project')} />
      ) : (
        <ul className="work-list-cards" onScroll={on_scroll}>
          {!filter.name && first_card}
          {works?.map((work) => card_of(work, () => set_filter((same) => ({ ...same }))))}
        </ul>
      )}
    </>
  );
}
