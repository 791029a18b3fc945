import type { AxiosProgressEvent } from 'axios';
import { type Bucket, get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { data_url_to_blob, read_as_data_url } from '#app/utils/read_files.ts';
import { unless_aborted } from '#app/utils/unless_aborted.ts';
import {
  aliyun_hosts,
  BATCH_SIZE,
  CANCEL_MESSAGE,
  qiniu_real_time_hosts,
  qiniu_upload_hosts,
  type UploadCode,
  UploadStatus,
} from './cdn_upload_constants.ts';
import { add_pending_resource } from './pending_resources.ts';
import { post_file } from './post_file.ts';
import { encode_save_url, get_aliyun_token, get_file_path, get_qiniu_token } from './upload_credentials.ts';
import { within_upload_limit } from './upload_limit.ts';
import { report_failed_upload, report_uploads, type UploadLogRecord } from './upload_reports.ts';

/** A file, or its data as a data URL or Base64 text. */
export type Uploadable = Blob | string;

export type CdnUploadOptions = {
  /** "static" for what belongs to projects, "ocean" for AI data. */
  bucket: 'static' | 'ocean';
  /** A MIME type or an extension. */
  file_type?: string;
  /** The folder of the stored file. */
  prefix?: string;
  upload_code?: UploadCode;
  /** The texts are data; texts always are. */
  is_base64?: boolean;
  /** Asked as the turn of an item comes: its URL, if somebody else has stored the same meanwhile. */
  find_stored?: (index: number) => string | undefined;
  /** Called as each item is stored, with its place in the list. */
  on_uploaded?: (index: number, url: string) => void;
  on_upload_progress?: (event: AxiosProgressEvent) => void;
  /** Gives a URL that serves the file without delay. */
  file_url_real_time?: boolean;
  /** Cancels the uploads that are left. */
  signal?: AbortSignal;
};

/** Permission to store one file in one bucket. */
type Slot = {
  bucket: Bucket;
  bucket_name: string;
  file_path: string;
  /** Where the file can be fetched once it is stored. */
  url: string;
  /** Where it lies, for the reports. */
  source: string;
  store: (item: Uploadable) => Promise<unknown>;
};

/** An SVG may stand in its data URL as text, which the store would take for Base64. */
const is_plain_data_url = (item: Uploadable): item is string =>
  typeof item === 'string' && /^data:[^,]*(?<!;base64),/.test(item);
const to_base64_url = async (data_url: string) => read_as_data_url(await (await fetch(data_url)).blob());

/** Puts files on the content-delivery store. Each bucket has others that stand in for it. */
export class CdnUploader {
  private readonly log: UploadLogRecord[] = [];
  /** What is being stored, and the URL that it will have. */
  private readonly on_their_way = new Map<Uploadable, Promise<string>>();

  /**
   * Gives the URL of a single item, and a list of URLs for several. While nobody is signed in
   * nothing is uploaded, and the answer is the empty text or list.
   */
  save_to_cdn(data: Uploadable, options: CdnUploadOptions): Promise<string>;
  save_to_cdn(data: Uploadable[], options: CdnUploadOptions): Promise<string | string[]>;
  async save_to_cdn(data: Uploadable | Uploadable[], options: CdnUploadOptions): Promise<string | string[]> {
    const items = Array.isArray(data) ? data : [data];
    if (!app_store.get_state().userinfo_state.is_login || items.length === 0) return Array.isArray(data) ? [] : '';
    const urls: string[] = [];
    const last_batch = Math.floor((items.length - 1) / BATCH_SIZE) * BATCH_SIZE;
    for (let start = last_batch; start >= 0; start -= BATCH_SIZE) {
      urls.unshift(...(await this.upload_batch(items.slice(start, start + BATCH_SIZE), start, options)));
    }
    return urls.length === 1 ? String(urls[0]) : urls;
  }

  private async upload_batch(items: Uploadable[], start: number, options: CdnUploadOptions): Promise<string[]> {
    const upload_one = async (item: Uploadable, index: number, slot: Slot) => {
      const url = await this.upload_item(item, start + index, slot, 0, options);
      if (slot.bucket.provider === 'qiniu') add_pending_resource(url);
      options.on_uploaded?.(start + index, url);
      return url;
    };
    try {
      const slots = await open_slots(0, items.length, options);
      return await Promise.all(slots.map((slot, index) => upload_one(items[index] ?? '', index, slot)));
    } catch (error) {
      throw options.signal?.aborted ? new Error(CANCEL_MESSAGE) : error;
    } finally {
      report_uploads(this.log);
    }
  }

  /** Tries one bucket after the other. A cancelled upload is not tried again. */
  private async upload_item(
    item: Uploadable,
    index: number,
    slot: Slot,
    bucket_index: number,
    options: CdnUploadOptions,
  ): Promise<string> {
    const { bucket, bucket_name, file_path, url } = slot;
    const note = (status: UploadStatus, source = '') =>
      this.log.push({ cdn: bucket.provider, bucket: bucket_name, region: bucket.region, file_path, source, status });
    try {
      return await within_upload_limit(async () => {
        const { find_stored, signal = new AbortController().signal } = options;
        const same = this.on_their_way.get(item)?.catch(() => '');
        const stored = find_stored?.(index) || (await unless_aborted(signal, same));
        if (stored) return stored;
        const data = is_plain_data_url(item) ? await to_base64_url(item) : item;
        const storing = slot.store(data).then(() => url);
        this.on_their_way.set(item, storing);
        // Whoever has waited for a place asks before the URL is noted.
        await storing.finally(() => setTimeout(() => this.on_their_way.delete(item)));
        note(UploadStatus.SUCCESS, slot.source);
        return url;
      });
    } catch (error) {
      note(UploadStatus.FAIL);
      report_failed_upload(bucket.provider, error);
      if (options.signal?.aborted) throw error;
      const [next_slot] = await open_slots(bucket_index + 1, 1, options, error);
      if (!next_slot) throw error;
      return this.upload_item(item, index, next_slot, bucket_index + 1, options);
    }
  }
}

/** Asks the token service for new files in one of the buckets that stand in for each other. `cause`: why the last failed. */
async function open_slots(
  bucket_index: number,
  count: number,
  options: CdnUploadOptions,
  cause?: unknown,
): Promise<Slot[]> {
  const bucket = get_client_config().cdn_buckets[options.bucket][bucket_index];
  if (!bucket) throw new Error('All CDN buckets have failed uploading.', { cause });
  if (bucket.provider === 'qiniu') return open_qiniu_slots(bucket, count, options);
  if (bucket.provider === 'aliyun') return open_aliyun_slots(bucket, count, options);
  throw new Error('Provider Error');
}

function form(fields: Record<string, string | Blob>) {
  const data = new FormData();
  for (const [name, value] of Object.entries(fields)) data.append(name, value);
  return data;
}

async function open_qiniu_slots(bucket: Bucket, count: number, options: CdnUploadOptions): Promise<Slot[]> {
  const { upload_code, prefix, file_type, is_base64, on_upload_progress, file_url_real_time, signal } = options;
  const reply = await get_qiniu_token(get_file_path(count, upload_code, prefix, file_type), signal);
  const bucket_name = reply.bucket ?? bucket.name;
  const protocol = globalThis.location?.protocol === 'http:' ? 'http:' : 'https:';
  const upload_host = bucket.upload_url ?? `${protocol}//${qiniu_upload_hosts[bucket.region]}`;
  const base = (file_url_real_time && qiniu_real_time_hosts[bucket_name]) || reply.bucket_url;
  const settings = { signal, onUploadProgress: on_upload_progress };

  function store_text(text: string, file_path: string, token: string) {
    // A long text itself would hold up the page more than twice as long.
    const file = new Blob([text.replace(/^.*?base64,/, '')]);
    return post_file(`${upload_host}/putb64/-1/key/${encode_save_url(file_path)}`, file, {
      ...settings,
      headers: { 'Content-Type': 'application/octet-stream', Authorization: `UpToken ${token}` },
    });
  }
  const store_file = (file: Blob, file_path: string, token: string) =>
    post_file(upload_host, form({ token, file, key: file_path }), settings);

  return reply.tokens.map(({ token, file_path }) => {
    const url = `${new URL(base).origin}/${file_path}`;
    return {
      bucket,
      bucket_name,
      file_path,
      url,
      source: url,
      async store(item) {
        if (typeof item === 'string') await store_text(item, file_path, token);
        else if (is_base64) await store_text(await item.text(), file_path, token);
        else await store_file(item, file_path, token);
      },
    };
  });
}

async function open_aliyun_slots(
  bucket: Bucket,
  count: number,
  { file_type, prefix, file_url_real_time, signal }: CdnUploadOptions,
): Promise<Slot[]> {
  const reply = await get_aliyun_token(count, file_type, prefix, bucket.name, signal);
  const hosts = aliyun_hosts[bucket.name];
  const base = (file_url_real_time ? hosts?.real_time : hosts?.download) ?? reply.bucket_url;
  return reply.data.map(({ filename, encoded_policy, token }) => ({
    bucket,
    bucket_name: bucket.name,
    file_path: filename,
    url: `${base}/${filename}`,
    source: `${reply.bucket_url}/${filename}`,
    async store(item) {
      const file = typeof item === 'string' ? data_url_to_blob(item) : item;
      const fields = {
        OSSAccessKeyId: reply.access_key,
        policy: encoded_policy,
        Signature: token,
        key: filename,
        file,
      };
      await post_file(reply.bucket_url, form(fields), { signal });
    },
  }));
}
