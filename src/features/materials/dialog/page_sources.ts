/** Where the pages of each list of the dialog come from. */

import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { report_material_exposure } from '#app/reports/analytics.ts';
import { fetch_all_group_materials, fetch_group_materials } from '../api/group_api.ts';
import {
  fetch_lesson_materials,
  fetch_library_materials,
  fetch_school_materials,
  SEARCH_LIMIT,
  search_lesson_materials,
  search_library_materials,
} from '../api/library_api.ts';
import { fetch_mall_materials, type MallQuery } from '../api/mall_api.ts';
import { is_signed_in, page_range, to_page } from '../api/material_request.ts';
import { LibraryCategory } from '../material_dialog_state.ts';
import { matches_keyword, material_type_of, merge_by_id } from '../material_item.ts';
import {
  is_group_category,
  LESSON_PAGE_SIZE,
  LIBRARY_PAGE_SIZE,
  MALL_PAGE_SIZE,
  MATERIAL_TYPES,
  type MaterialItem,
  type MaterialPage,
} from '../material_library.ts';
import { get_all_offline_materials, uses_offline_catalogue } from '../offline_catalogue.ts';
import { get_offline_uploads } from '../offline_uploads.ts';
import { chosen_type, type DialogState, is_mall, mall_page_name, shown_group } from './dialog_store.ts';

/** `is_last` is for lists whose `total` does not count what they show. */
export type PageSource = (page: number) => Promise<MaterialPage & { is_last?: boolean }>;

const whole_list = (items: MaterialItem[]) => ({ items, total: items.length });

export function mall_query(state: DialogState): MallQuery {
  const { chosen_category, chosen_filter, chosen_theme, sort } = state;
  const file_type = chosen_type(state);
  if (chosen_category === undefined)
    return { sort: 'MOST_COLLECTED', name: state.current_keyword || undefined, file_type };
  const order = { sort, uncollected: state.uncollected_only || undefined };
  if (chosen_theme) return { ...order, file_type, theme_id: chosen_theme.id };
  const category_path = `/000${chosen_category + 1}`;
  const category = state.mall_category[chosen_category];
  if (chosen_filter === 0) return { ...order, category_path };
  if (category?.subsets) return { ...order, category_path: `${category_path}/000${chosen_filter}` };
  return { ...order, category_path, option_ids: category?.properties?.[chosen_filter - 1]?.id };
}

const mall_pages =
  (state: DialogState): PageSource =>
  async (page) => {
    const found = await fetch_mall_materials(mall_query(state), page_range(page, MALL_PAGE_SIZE));
    const ids = found.items.map(({ id }) => id);
    if (ids.length > 0) report_material_exposure(mall_page_name(state), ids);
    return found;
  };

const lesson_pages: PageSource = async (page) => {
  const { items: points, total } = await fetch_lesson_materials(page);
  const items = points.flatMap((point) => point.materials.map((item) => ({ ...item, subtitle: point.point_name })));
  return { items, total, is_last: (page + 1) * LESSON_PAGE_SIZE >= total };
};

async function school_materials({ current_keyword }: DialogState) {
  const keyword = current_keyword.replaceAll(' ', '');
  return whole_list((await fetch_school_materials()).filter(({ subtitle }) => subtitle.includes(keyword)));
}

async function group_page(state: DialogState, page: number) {
  if (is_desktop_offline_mode()) return whole_list((await get_offline_uploads()).filter(is_wanted_by(state)));
  const group = shown_group(state);
  if (!group || !is_signed_in()) return to_page<MaterialItem>();
  return fetch_group_materials(group.id, page, { file_type: chosen_type(state) });
}

const search_of = (state: DialogState) => ({ keyword: state.current_keyword, file_type: chosen_type(state) });

/** The paint editor has no use for sounds. */
function is_wanted_by(state: DialogState) {
  const type = is_desktop_offline_mode() ? undefined : chosen_type(state);
  return (item: MaterialItem) =>
    type ? material_type_of(item) === type : !(state.is_painter && item.file_type === 'AUDIO');
}

export const find_in_catalogue = async (keyword: string) =>
  (await get_all_offline_materials()).filter((item) => matches_keyword(item, keyword));

async function local_search(state: DialogState) {
  const can_ask = is_signed_in() && !is_desktop_offline_mode();
  const own = can_ask ? (await fetch_all_group_materials(0, search_of(state))).items : [];
  return whole_list([...own, ...(await find_in_catalogue(state.current_keyword))].filter(is_wanted_by(state)));
}

/** Matches in the default library and in the user's lessons. */
async function shared_matches(state: DialogState) {
  const search = search_of(state);
  const { items, total } = await search_library_materials(search);
  const more = items.length < total ? (await search_library_materials(search, SEARCH_LIMIT)).items : [];
  const lessons = state.is_have_lesson && search.keyword ? (await search_lesson_materials(search)).items : [];
  return merge_by_id(items, [...more, ...lessons]);
}

/** The user's own matches come first; the others fill the pages up. */
function server_search(state: DialogState): PageSource {
  let waiting: MaterialItem[] = [];
  let own_total = 0;
  let total = 0;
  return async (page) => {
    const has_own = is_signed_in() && (page === 0 || page * LIBRARY_PAGE_SIZE < own_total);
    const [own, shared] = await Promise.all([
      has_own ? fetch_all_group_materials(page, search_of(state)) : to_page<MaterialItem>(),
      page === 0 ? shared_matches(state) : undefined,
    ]);
    // It has failed: the list asks for it again.
    if (has_own && page > 0 && own.total === 0) return own;
    if (shared) [waiting, own_total, total] = [shared, own.total, own.total + shared.length];
    return { items: [...own.items, ...waiting.splice(0, LIBRARY_PAGE_SIZE - own.items.length)], total };
  };
}

/** The source of the list of materials that the state names. */
export function open_page_source(state: DialogState): PageSource {
  const { chosen_category, chosen_filter, current_keyword } = state;
  if (is_mall(state)) return mall_pages(state);
  if (uses_offline_catalogue() && (current_keyword || chosen_category === undefined)) return () => local_search(state);
  if (chosen_category === undefined) return server_search(state);
  if (is_group_category(chosen_category)) return (page) => group_page(state, page);
  const type = MATERIAL_TYPES[chosen_category];
  if (type) return (page) => fetch_library_materials(type, chosen_filter, page);
  return chosen_category === LibraryCategory.LESSON ? lesson_pages : () => school_materials(state);
}
