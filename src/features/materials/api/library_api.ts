/** The default library and the materials of lessons. */

import { get_client_config } from '#app/config/client_config.ts';
import {
  LESSON_PAGE_SIZE,
  type LessonPoint,
  LIBRARY_PAGE_SIZE,
  MATERIAL_FILTERS,
  type MaterialItem,
  type MaterialPage,
  type MaterialType,
} from '../material_library.ts';
import { show_material_request_error } from '../material_toast.ts';
import { get_offline_page, uses_offline_catalogue } from '../offline_catalogue.ts';
import {
  cancel_material_requests,
  community_url,
  creation_url,
  failure_of,
  get_or_tell,
  material_request,
  page_range,
  to_page,
} from './material_request.ts';
import { read_material_cache, write_material_cache } from './page_cache.ts';

/** Most matches that one search request gives. */
export const SEARCH_LIMIT = 200;

/**
 * Both fields are optional. An absent `file_type` reaches the request as undefined, and axios
 * leaves undefined params out of the query string.
 */
export type MaterialSearch = { keyword?: string; file_type?: MaterialType };

/**
 * A failed or cancelled request gives undefined here, which callers must tell from a real page
 * before they store it.
 */
const get_default = (params: object, signal: AbortSignal) =>
  get_or_tell<MaterialPage>(community_url('/web/materials/default'), { params, signal });

/** One page of the default library. `filter` is an index into the type's `MATERIAL_FILTERS`. */
export async function fetch_library_materials(type: MaterialType, filter: number, page: number) {
  // Cancelling comes before the offline and cache branches, so a page that needs no request of its
  // own still stops the one asked for earlier. Otherwise that older answer could arrive after this
  // one.
  const signal = cancel_material_requests();
  if (uses_offline_catalogue()) {
    return get_offline_page(type, filter, page).catch(() => {
      show_material_request_error();
      return to_page<MaterialItem>();
    });
  }
  const category = MATERIAL_FILTERS[type][filter];
  const cache_key = `${type}-${category}`;
  // Only page 0 is ever looked up. For later pages `cached` is false and the request goes ahead.
  const cached = page === 0 && read_material_cache(cache_key);
  if (cached) return cached;
  // Filter 0 means no narrowing, so `category` becomes undefined and is not sent, although the
  // cache key above still contains the first entry of the type's filters.
  const query = { ...page_range(page, LIBRARY_PAGE_SIZE), type, category: filter ? category : undefined };
  const answer = await get_default(query, signal);
  // A failure must not be written: `to_page` would turn it into an empty page, and that would be
  // served from the cache until it expires.
  if (answer && page === 0) write_material_cache(cache_key, to_page(answer));
  return to_page(answer);
}

/**
 * `offset` counts materials, not pages. The search shares its abort signal with the library and
 * mall pages, so starting one cancels whichever of them is pending.
 */
export async function search_library_materials({ keyword, file_type }: MaterialSearch, offset = 0) {
  const query = { offset, limit: SEARCH_LIMIT, type: file_type, name: keyword || undefined };
  return to_page(await get_default(query, cancel_material_requests()));
}

/**
 * Calls `material_request` rather than `get_or_tell`, because the status and error code are needed
 * to tell a user without lessons from a real failure. No abort signal is passed, so
 * `cancel_material_requests` does not stop these requests.
 */
async function get_lessons<Item>(route: string, params: object) {
  try {
    const url = creation_url(`/tavlon/materials/lesson/student/${route}`);
    return to_page(await material_request<MaterialPage<Item>>(url, { params }));
  } catch (error) {
    // A request that got no response has neither status nor code, so it counts as a failure and is
    // told. Both kinds of failure end in an empty page.
    const { status, error_code } = failure_of(error);
    const has_no_lessons = status === 400 && error_code === 'A_5';
    if (!has_no_lessons) show_material_request_error();
    return to_page<Item>();
  }
}

export const fetch_lesson_materials = (page: number) =>
  get_lessons<LessonPoint>('all', page_range(page, LESSON_PAGE_SIZE));

export const search_lesson_materials = ({ keyword, file_type }: MaterialSearch) =>
  get_lessons<MaterialItem>('search', { file_type, name: keyword, offset: 0, limit: SEARCH_LIMIT });

/** Rejects without a notice. */
export const fetch_school_materials = () =>
  material_request<MaterialItem[]>(`${get_client_config().eduzone_api}/edu/zone/tavlon/materials`);

/**
 * Comparing with `true` makes a failed request, an empty body and a missing field all read as
 * false.
 */
export async function has_lesson_materials() {
  const url = creation_url('/tavlon/materials/lesson/student/have');
  return (await get_or_tell<{ has_lesson_materials: boolean }>(url))?.has_lesson_materials === true;
}

export async function is_in_class() {
  const url = creation_url('/tavlon/lesson/attendance/current');
  return (await get_or_tell<{ be_in_class: boolean }>(url))?.be_in_class === true;
}
