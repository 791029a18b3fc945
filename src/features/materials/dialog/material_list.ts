import { report_material_search } from '#app/reports/analytics.ts';
import { report_runtime_log } from '#app/reports/runtime_log.ts';
import { fetch_mall_materials, fetch_material_themes } from '../api/mall_api.ts';
import { LibraryCategory, type LibraryTab } from '../material_dialog_state.ts';
import { merge_by_id } from '../material_item.ts';
import { is_group_category, MALL_REFETCH_CHUNK, type MaterialItem, type MaterialTheme } from '../material_library.ts';
import { show_material_request_error, show_material_toast } from '../material_toast.ts';
import { uses_offline_catalogue } from '../offline_catalogue.ts';
import {
  chosen_type,
  type DialogStore,
  is_mall,
  is_search_result,
  is_theme_list,
  type ListSelection,
} from './dialog_store.ts';
import { find_in_catalogue, mall_query, open_page_source, type PageSource } from './page_sources.ts';

/** How far one list has been loaded. An answer counts only while its paging is the current one. */
type Paging = { source: PageSource; next_page: number; status: 'idle' | 'loading' | 'complete' | 'closed' };

/** For the usage report of a search. */
type SearchTally = { search_type: 'default' | 'mall'; num_of_result: number; num_of_choice: number };

const DEFAULT_ORDER = { sort: 'LATEST_ONLINE', uncollected_only: false } as const;

/** Chooses the list that the dialog shows, and loads it page by page. */
export function create_material_list(store: DialogStore) {
  let paging: Paging | undefined;
  let search: SearchTally | undefined;
  const search_end_listeners = new Set<() => void>();
  /** The paint editor's lists begin with sprites where "all" would have sounds too. */
  const first_type_filter = store.get().is_painter ? 1 : 0;

  /** Gives what came, and how many entries the list would have with it. */
  async function fetch_page({ source, next_page }: Paging) {
    if (is_theme_list(store.get())) {
      const page = await fetch_material_themes(next_page);
      const themes = merge_by_id(store.get().themes ?? [], page.items);
      return { ...page, is_last: themes.length >= page.total, patch: { themes } };
    }
    const page = await source(next_page);
    const material_items = merge_by_id(store.get().material_items ?? [], page.items);
    const is_last = page.is_last ?? (page.items.length === 0 || material_items.length >= page.total);
    return { ...page, is_last, patch: { material_items } };
  }

  async function load_page(own: Paging) {
    own.status = 'loading';
    const page = await fetch_page(own).catch((error) => {
      console.error('Materials could not be listed', error);
      show_material_request_error();
      return { total: 0, is_last: true, patch: { material_items: [] } };
    });
    if (own !== paging) return;
    // A later page that failed is asked for again at the next scroll, instead of leaving a gap.
    if (page.total === 0 && own.next_page > 0) {
      own.status = 'idle';
      return;
    }
    own.status = page.is_last ? 'complete' : 'idle';
    own.next_page += 1;
    store.set(page.patch);
    if (own.next_page === 1 && is_search_result(store.get())) report_search_result(page.total);
  }

  function report_search_result(total: number) {
    const state = store.get();
    search = { search_type: is_mall(state) ? 'mall' : 'default', num_of_result: total, num_of_choice: 0 };
    const result = {
      keyword: state.current_keyword,
      filter: chosen_type(state) ?? 'ALL',
      result: state.material_items,
    };
    report_runtime_log('MATERIAL_DIALOG_SEARCH_RESULT', JSON.stringify(result), 'INFO');
  }

  /** Ends the shown list: what is still on its way is dropped. */
  function leave() {
    if (search) report_material_search(search.search_type, search.num_of_result, search.num_of_choice);
    search = paging = undefined;
  }

  /** Starts the list again at its first page, with these changes to what is selected. */
  function reset_content(changes: Partial<ListSelection> = {}) {
    leave();
    store.set({ ...changes, material_items: undefined, themes: undefined, current_audio: undefined });
    paging = { source: open_page_source(store.get()), next_page: 0, status: 'idle' };
    return load_page(paging);
  }

  function end_search() {
    store.set({ current_keyword: '' });
    for (const listener of search_end_listeners) listener();
  }

  function choose_category(chosen_category: number, current_tab = store.get().current_tab) {
    end_search();
    const chosen_filter = is_group_category(chosen_category) ? first_type_filter : 0;
    return reset_content({ ...DEFAULT_ORDER, current_tab, chosen_category, chosen_filter, chosen_theme: undefined });
  }

  const search_results = { chosen_category: undefined, chosen_theme: undefined, chosen_filter: first_type_filter };

  /** Matches of the shipped catalogue are shown in the chosen category's place. */
  async function start_search_client(current_keyword: string) {
    const before = paging;
    const matches = await find_in_catalogue(current_keyword).catch(() => []);
    if (before === paging) await reset_content({ current_keyword, ...(matches.length === 0 && search_results) });
  }

  return {
    reset_content,
    choose_category,
    leave,

    on_search_end(listener: () => void) {
      search_end_listeners.add(listener);
      return () => void search_end_listeners.delete(listener);
    },

    async change_dialog_tab(tab: LibraryTab) {
      const state = store.get();
      if (tab !== state.current_tab || is_search_result(state) || state.current_keyword) await choose_category(0, tab);
      else end_search();
    },

    choose_filter(chosen_filter: number) {
      // Narrowing a search is not reported as a search of its own.
      search = undefined;
      if (!is_search_result(store.get())) end_search();
      return reset_content({ ...DEFAULT_ORDER, chosen_filter });
    },

    /** Without a theme it goes back to the list of themes. */
    choose_theme: (chosen_theme?: MaterialTheme) =>
      reset_content({ ...DEFAULT_ORDER, chosen_theme, chosen_filter: chosen_theme ? first_type_filter : 0 }),

    async start_search(typed: string) {
      const state = store.get();
      const current_keyword = typed.trim();
      if (current_keyword === state.current_keyword) return;
      if (!is_mall(state) && uses_offline_catalogue()) {
        if (current_keyword) await start_search_client(current_keyword);
        return;
      }
      const is_school = !is_mall(state) && state.chosen_category === LibraryCategory.SCHOOL_LESSON;
      await reset_content({ current_keyword, ...(!is_school && search_results) });
    },

    /** The end of the list is in view: loads the next page, or says once that a list of several is whole. */
    async set_page() {
      if (paging?.status === 'idle') await load_page(paging);
      else if (paging?.status === 'complete') {
        paging.status = 'closed';
        const notice = is_theme_list(store.get()) ? 'themes_loaded' : 'material_loaded';
        if (paging.next_page > 1) show_material_toast(notice, 'notice');
      }
    },

    count_choice() {
      if (search) search.num_of_choice += 1;
    },

    /** Fetches the shown part of a mall list again: what the user has collected may have changed. */
    async refresh_mall_contents() {
      const [own, state] = [paging, store.get()];
      if (!is_mall(state) || !state.material_items?.length) return;
      let fresh: MaterialItem[] = [];
      for (let offset = 0; offset < state.material_items.length; offset += MALL_REFETCH_CHUNK) {
        const limit = Math.min(MALL_REFETCH_CHUNK, state.material_items.length - offset);
        const { items } = await fetch_mall_materials(mall_query(state), { offset, limit });
        if (own !== paging || items.length === 0) return;
        fresh = merge_by_id(fresh, items);
      }
      store.set({ material_items: fresh });
    },

    /** Takes a material out of the list. The server's pages have moved up by one, so the last is read again. */
    async remove_item(id: string) {
      const own = paging;
      store.set({ material_items: store.get().material_items?.filter((item) => item.id !== id) });
      if (own?.status !== 'idle' || is_search_result(store.get())) return;
      own.next_page -= 1;
      await load_page(own);
    },
  };
}

export type MaterialList = ReturnType<typeof create_material_list>;
