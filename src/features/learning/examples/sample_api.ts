/*
 * Fetches sample categories, banners and samples, and defines their records. Categories and
 * banners have an offline branch: the first shrink to the default category, the second come from a
 * local JSON file. The offline samples have a function of their own, so the caller has to choose
 * between it and the paged request. A fetched page is also reported as an exposure.
 */
import { get_client_config } from '#app/config/client_config.ts';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { http_request } from '#app/http/http_client.ts';
import { report_sample_exposure } from '#app/reports/analytics.ts';
import type { LocalisedText } from '../localised_text.ts';

export const WorkKind = { Normal: 0, Activity: 1 } as const;

export type SampleRecord = {
  id: string;
  /** One of `WorkKind`. */
  type: number;
  title: LocalisedText;
  background_url: LocalisedText;
  tpx_url: LocalisedText;
  /** An animated image. */
  preview_url: LocalisedText;
  first_level_label?: string[];
  second_level_label?: string[];
};
export type SampleCategory = { label_id: string; name: LocalisedText };
export type BannerRecord = { id: string; name: string; background_url: string; target_url: string };
type SamplePage = { items: SampleRecord[]; offset: number; limit: number; total: number };

const PAGE_SIZE = 11;
const OFFLINE_FOLDER = './offline/tpx4_demo';

/**
 * Stands first in the category list online and is the whole list offline. Its name is JSON text
 * with one entry per language, to be read through `localise`.
 */
export const DEFAULT_CATEGORY: SampleCategory = {
  label_id: 'default',
  name: JSON.stringify({ zh: '全部', tw: '全部', en: 'All' }),
};

const fetch_list = <T>(url: string, params?: object) => http_request<T>({ url, params, withCredentials: true });

const ask_server = <T>(list: string, params: object) =>
  fetch_list<T>(`${get_client_config().creation_api}/tavlon/sample/${list}`, params);

export async function fetch_sample_categories() {
  if (is_desktop_offline_mode()) return [DEFAULT_CATEGORY];
  const { items = [] } = await ask_server<{ items?: SampleCategory[] }>('categories', { type: 4 });
  return [DEFAULT_CATEGORY, ...items];
}

export async function fetch_banners() {
  type Banners = { items?: BannerRecord[] };
  const { items = [] } = await (is_desktop_offline_mode()
    ? fetch_list<Banners>(`${OFFLINE_FOLDER}/banners.json`)
    : ask_server<Banners>('banners', { type: 0 }));
  return items;
}

export const fetch_newest_samples = () => ask_server<SamplePage>('samples', { type: 4, offset: 0, limit: 5 });

export const fetch_offline_demo_list = () => fetch_list<SamplePage>(`${OFFLINE_FOLDER}/tpx4_demo.json`);

/**
 * Only the first label of each level is reported; a missing or empty list gives an empty string,
 * so both keys are present.
 */
export const labels_of = ({ first_level_label, second_level_label }: SampleRecord) => ({
  first_label: first_level_label?.[0] ?? '',
  second_label: second_level_label?.[0] ?? '',
});

/** `page` counts from 0. */
export async function fetch_samples_page({ label_id, name }: SampleCategory, page: number) {
  // Page 2 asks for offset 22 and limit 11, that is the samples at positions 22 to 32.
  const params = { type: 4, label_id, offset: page * PAGE_SIZE, limit: PAGE_SIZE };
  const { items, offset, limit, total } = await ask_server<SamplePage>('samples', params);
  // Each sample is reported as its id and two labels joined by hyphens, and the page counts from 1
  // here.
  report_sample_exposure('sample_product_exposure', {
    exposed_location: name,
    exposed_page: String(page + 1),
    sample_product_list: items.map((sample) => [sample.id, ...Object.values(labels_of(sample))].join('-')),
  });
  // Uses the offset and limit from the reply. With offset 22 and limit 11, a total of 33 makes
  // this the last page, and 34 does not.
  return { items, is_last: offset + limit >= total };
}
