import { create_url_registry } from './url_registry.ts';

/** The data of one sound, which the project document leaves out. */
type AudioUrlRecord = {
  id: string;
  /** Empty until the sound has been uploaded. */
  cdn_url: string;
  /** A data URL. */
  base64_url: string;
};

const sounds = create_url_registry<AudioUrlRecord>();

export const { get: get_audio_url, get_all: get_audio_urls, remove: remove_audio_urls } = sounds;

export const add_audio_url = (id: string, cdn_url: string, base64_url: string) =>
  sounds.put({ id, cdn_url, base64_url });

export function set_audio_cdn_url(id: string, cdn_url: string) {
  const record = sounds.get(id);
  if (record) sounds.put({ ...record, cdn_url });
}

export function set_audio_base64_url(id: string, base64_url: string) {
  const record = sounds.get(id);
  if (record) sounds.put({ ...record, base64_url });
}
