/** What one opening of the material dialog holds. Nothing of it outlives the dialog. */

import { type LibraryCategory, LibraryTab } from '../material_dialog_state.ts';
import {
  group_category,
  is_group_category,
  MATERIAL_TYPES,
  type MallCategory,
  type MallSort,
  type MaterialGroup,
  type MaterialItem,
  type MaterialTheme,
} from '../material_library.ts';

/** Names the list that is shown. */
export type ListSelection = {
  current_tab: LibraryTab;
  /**
   * In the library a `LibraryCategory` or a `group_category`. In the mall an index into its categories, and one past
   * the last for the themes. None for search results.
   */
  chosen_category?: number;
  /** 0 is all. Groups, themes and search results are filtered by type, the others by their own filters. */
  chosen_filter: number;
  chosen_theme?: MaterialTheme;
  sort: MallSort;
  uncollected_only: boolean;
  current_keyword: string;
};

export type SubDialog =
  | { name: 'new_group' }
  | { name: 'rename_group' | 'delete_group'; group: MaterialGroup }
  | { name: 'move_to_group' | 'collect' | 'select_frame'; item: MaterialItem }
  | { name: 'upload'; file: File };

export type DialogState = ListSelection & {
  /** Images are chosen as frames for the paint editor. */
  is_painter: boolean;
  /** Both are absent until their first page is there. */
  material_items?: MaterialItem[];
  themes?: MaterialTheme[];
  uploading_items: { group_id: string; placeholder: MaterialItem }[];
  chosen_items: MaterialItem[];
  /** The URLs of the chosen frames by material id, in the order in which they were picked. */
  frame_info: Record<string, string[]>;
  /** The default group first. */
  groups: MaterialGroup[];
  mall_category: MallCategory[];
  gold: number;
  is_have_lesson: boolean;
  shown_dialog?: SubDialog;
  /** The id of the sound that is being previewed. */
  current_audio?: string;
};

export function create_dialog_store(default_category: LibraryCategory, is_painter: boolean) {
  let state: DialogState = {
    is_painter,
    current_tab: LibraryTab.LIBRARY,
    chosen_category: default_category,
    chosen_filter: 0,
    sort: 'LATEST_ONLINE',
    uncollected_only: false,
    current_keyword: '',
    uploading_items: [],
    chosen_items: [],
    frame_info: {},
    groups: [],
    mall_category: [],
    gold: 0,
    is_have_lesson: false,
  };
  const listeners = new Set<() => void>();
  return {
    get: () => state,
    set(patch: Partial<DialogState>) {
      state = { ...state, ...patch };
      for (const listener of listeners) listener();
    },
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
  };
}

export type DialogStore = ReturnType<typeof create_dialog_store>;

export const is_mall = (state: DialogState) => state.current_tab === LibraryTab.MALL;

export const is_search_result = (state: DialogState) => state.chosen_category === undefined;

export const index_of_theme = (state: DialogState) => state.mall_category.length;

const is_theme_page = (state: DialogState) => is_mall(state) && state.chosen_category === index_of_theme(state);

export const is_theme_list = (state: DialogState) => is_theme_page(state) && !state.chosen_theme;

export const shown_group = ({ groups, chosen_category }: DialogState) =>
  is_group_category(chosen_category) ? groups[group_category(chosen_category)] : undefined;

export const is_filtered_by_type = (state: DialogState) =>
  is_search_result(state) || is_group_category(state.chosen_category) || is_theme_page(state);

export const chosen_type = (state: DialogState) =>
  is_filtered_by_type(state) ? MATERIAL_TYPES[state.chosen_filter - 1] : undefined;

export const num_of_frames = ({ frame_info }: DialogState) => Object.values(frame_info).flat().length;

/** The mall's page as the usage reports call it. */
export function mall_page_name(state: DialogState) {
  const page = is_search_result(state) ? '搜索结果页' : is_theme_page(state) ? '单个主题详情页' : '分类页';
  return `Tavlon素材商城${page}`;
}
