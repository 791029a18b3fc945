import { md5 } from 'js-md5';
import { is_broken_style } from './broken_styles.ts';
import { fallback_style_image } from './default_resource_images.ts';
import { shown_url } from './stand_ins.ts';
import { create_url_registry } from './url_registry.ts';

/** The image of one style, which the project document leaves out. */
type StyleUrlRecord = {
  id: string;
  /** A data URL. */
  base64_url: string;
  /** Shows as long as there is none, as while a co-editor's drawing is on its way. */
  earlier_url?: string;
  /** Empty until the image has been uploaded. */
  cdn_url?: string;
  /** Of the text of the data URL. */
  base64_md5: string;
  /** Another number for each other image: quicker to compare than images. */
  revision: number;
};

const styles = create_url_registry<StyleUrlRecord>();

export const { get: get_style_url, get_all: get_style_urls, remove: remove_style_urls } = styles;

let last_revision = 0;

/** Digest -> URL of every image uploaded since the page was opened, so that none is uploaded twice. */
const known_urls = new Map<string, string>();

function store(id: string, base64_url: string, cdn_url?: string, revision?: number) {
  let digest: string | undefined;
  const former = styles.get(id);
  const record = {
    id,
    base64_url,
    earlier_url: base64_url ? undefined : get_style_data_url(id),
    cdn_url,
    revision: revision ?? (former?.base64_url === base64_url ? former.revision : ++last_revision),
    /** Takes time with large images, and is seldom asked for. */
    get base64_md5() {
      digest ??= md5(base64_url);
      return digest;
    },
  };
  styles.put(record);
  // An image that could not be had keeps its URL, but it says nothing of others.
  if (cdn_url && base64_url) known_urls.set(record.base64_md5, cdn_url);
}

/** The URL under which an image was uploaded before. */
export const find_known_url = (base64_url: string) =>
  known_urls.size === 0 ? undefined : known_urls.get(md5(base64_url));

export const add_style_url = (id: string, base64_url: string, cdn_url?: string) =>
  store(id, base64_url, cdn_url || find_known_url(base64_url));

/** Notes the URL of a registered style; an empty one when the image has been lost there. */
export function set_style_cdn_url(id: string, cdn_url: string) {
  const record = styles.get(id);
  if (!record) return;
  if (!cdn_url) known_urls.delete(record.base64_md5);
  store(id, record.base64_url, cdn_url);
}

/** Notes the image of a style that had to do without until now. It is no other one. */
export function add_late_image(id: string, base64_url: string) {
  const record = styles.get(id);
  if (record) store(id, base64_url, record.cdn_url, record.revision);
}

/** The image to show for a style, whatever became of it. */
export function get_style_data_url(id: string): string {
  const { base64_url, earlier_url } = styles.get(id) ?? {};
  return (!is_broken_style(id) && base64_url) || earlier_url || fallback_style_image;
}

/** The same, as a panel shows it. */
export const get_style_picture = (id: string): string => shown_url(get_style_data_url(id));
