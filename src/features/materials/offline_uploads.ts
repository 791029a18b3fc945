/** The user's own files in the desktop's offline mode. */

import { type DBSchema, openDB } from 'idb';
import { v4 as new_id } from 'uuid';
import { split_file_name } from '#app/utils/files.ts';
import { read_as_data_url } from '#app/utils/read_files.ts';
import { audio_duration } from '#app/utils/sounds.ts';
import type { MaterialItem } from './material_library.ts';
import { is_sound_file } from './upload_checks.ts';

interface UploadSchema extends DBSchema {
  lists: { key: string; value: string };
}

const KEY = 'offline-items';

/** A database of its own: the resource cache is cleared with every project that is opened. */
const open_database = () =>
  openDB<UploadSchema>('tavlon materials', 1, { upgrade: (db) => void db.createObjectStore('lists') });

function parse_list(json = '[]'): MaterialItem[] {
  try {
    const list: unknown = JSON.parse(json);
    return Array.isArray(list) ? list : [];
  } catch {
    return [];
  }
}

/** Newest first. */
export async function get_offline_uploads() {
  const db = await open_database();
  return parse_list(await db.get('lists', KEY).finally(() => db.close()));
}

/** Reads and writes in one transaction, so that changes made side by side do not undo each other. */
async function change_offline_uploads(change: (stored: MaterialItem[]) => MaterialItem[]) {
  const db = await open_database();
  try {
    const { store, done } = db.transaction('lists', 'readwrite', { durability: 'strict' });
    const changed = change(parse_list(await store.get(KEY)));
    await Promise.all([store.put(JSON.stringify(changed), KEY), done]);
  } finally {
    db.close();
  }
}

/** Rejects when the file cannot be read or kept. */
export async function add_offline_upload(file: File) {
  const name = split_file_name(file.name).file_name;
  const url = await read_as_data_url(file);
  const is_sound = is_sound_file(file);
  const upload: MaterialItem = {
    id: `offline-${new_id()}`,
    name,
    file_type: is_sound ? 'AUDIO' : 'NORMAL_IMAGE',
    resource_urls: [url],
    resource_names: is_sound ? JSON.stringify({ duration: await audio_duration(url) }) : name,
    subtitle: '{}',
    source: 'UPLOADED',
  };
  await change_offline_uploads((stored) => [upload, ...stored]);
}

export const remove_offline_upload = (id: string) =>
  change_offline_uploads((stored) => stored.filter((upload) => upload.id !== id));
