/** The mall: what others have published, and the coins that some of it costs. */

import {
  type MallCategory,
  type MallSort,
  type MaterialGroup,
  type MaterialItem,
  type MaterialPage,
  type MaterialTheme,
  type MaterialType,
  THEME_PAGE_SIZE,
} from '../material_library.ts';
import { show_material_request_error, show_material_toast } from '../material_toast.ts';
import { group_display_name } from './group_api.ts';
import {
  api_url,
  cancel_material_requests,
  community_url,
  failure_of,
  get_or_tell,
  is_signed_in,
  material_request,
  page_range,
  path,
  to_page,
} from './material_request.ts';

/**
 * These fields are spread unchanged into the query string, so their names are those the server
 * receives. Renaming one changes the request.
 */
export type MallQuery = {
  sort: MallSort;
  category_path?: string;
  uncollected?: true;
  theme_id?: string;
  file_type?: MaterialType;
  option_ids?: string;
  /** The keyword. */
  name?: string;
};

/**
 * `range` is spread last and counts materials, not pages. The signal is the one shared with the
 * default library, so a mall page and a library page cannot both stay pending.
 */
export async function fetch_mall_materials(query: MallQuery, range: { offset: number; limit: number }) {
  const config = { params: { ...query, ...range }, signal: cancel_material_requests() };
  return to_page(await get_or_tell<MaterialPage>(api_url('/web/materials'), config));
}

/**
 * Catches the failure itself instead of using `get_or_tell`, so that the notice can be given the
 * response's status. The caller gets an empty list and cannot tell it from a mall without
 * categories.
 */
export async function fetch_material_categories() {
  try {
    return to_page(await material_request<MaterialPage<MallCategory>>(api_url('/web/materials/categories'))).items;
  } catch (error) {
    show_material_request_error(failure_of(error).status);
    return [];
  }
}

/**
 * Only the first entry of `properties` is read. The fallback covers a failed request, an empty
 * list and an entry without `subsets`, so callers can rely on an array.
 */
export async function fetch_category_properties(category_id: string) {
  const url = api_url(path`/web/materials/categories/${category_id}/properties`);
  const answer = await get_or_tell<{ properties?: { subsets?: MallCategory['properties'] }[] }>(url);
  return answer?.properties?.[0]?.subsets ?? [];
}

/**
 * Carries no abort signal: loading themes neither cancels a pending page of materials nor is
 * cancelled by one.
 */
export async function fetch_material_themes(page: number) {
  const params = { platform: 'TAVLON', ...page_range(page, THEME_PAGE_SIZE) };
  return to_page(await get_or_tell<MaterialPage<MaterialTheme>>(api_url('/web/materials/themes'), { params }));
}

/**
 * Without a signed-in user no request is sent and the result is 0. A failed request also ends as
 * 0, after its notice.
 */
export async function fetch_gold() {
  return (is_signed_in() && (await get_or_tell<{ gold: number }>(api_url('/api/user/gold')))?.gold) || 0;
}

/** The name of the group that holds the user's copy of a mall material; empty when it is not known. */
export function fetch_collected_group_name(public_material_id: string) {
  // The `catch` stands after the `then`, so an answer without a group ends in the empty string
  // just like a failed request, and no notice is shown.
  const url = community_url('/web/materials/groups/collected');
  return material_request<{ group: MaterialGroup }>(url, { params: { public_material_id } })
    .then(({ group }) => group_display_name(group.name))
    .catch(() => '');
}

/**
 * The keys are the server's error codes and must match them exactly. The values are the last part
 * of a toast key, so 'gold_not_enough' becomes 'material_dialog/toast/gold_not_enough'.
 */
const collect_failures: Partial<Record<string, string>> = {
  'Gold-Not-Enough@Community-API-for-Web': 'gold_not_enough',
  'Material-Already-Collected-by-Group@Community-API-for-Web': 'material_exiseted_in_group',
};

/** Gives the user's new copy, or nothing once the failure has been told. */
export async function collect_material(material_id: string, group_id: string) {
  try {
    const { material, group } = await material_request<{ material: MaterialItem; group: MaterialGroup }>(
      api_url(path`/web/materials/${material_id}/collection`),
      { method: 'POST', data: { items: [group_id] } },
    );
    show_material_toast('material_dialog/toast/collect_success', 'success', { group: group_display_name(group.name) });
    return material;
  } catch (error) {
    // The empty defaults serve failures without a response body: '' finds no entry in
    // `collect_failures`, and the toast falls back to 'collect_fail'.
    const { error_code = '', error_message = '' } = failure_of(error);
    const toast = `material_dialog/toast/${collect_failures[error_code] ?? 'collect_fail'}`;
    // On failure there is no group object, so the name shown in the toast is taken from the
    // server's `error_message`.
    show_material_toast(toast, 'error', { group: group_display_name(error_message) });
    return undefined;
  }
}
