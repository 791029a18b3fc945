/** The data of one sound, which the project document leaves out. */
type AudioUrlRecord = {
  id: string;
  /** Empty until the sound has been uploaded. */
  cdn_url: string;
  /** A data URL. */
  base64_url: string;
};

let sounds: Record<string, AudioUrlRecord> = {};

export function add_audio_url(id: string, cdn_url: string, base64_url: string) {
  sounds[id] = { id, cdn_url, base64_url };
}

export function set_audio_cdn_url(id: string, cdn_url: string) {
  const record = sounds[id];
  if (record) sounds[id] = { ...record, cdn_url };
}

export function set_audio_base64_url(id: string, base64_url: string) {
  const record = sounds[id];
  if (record) sounds[id] = { ...record, base64_url };
}

/** Forgets one sound, or all without an id. */
export function remove_audio_urls(id?: string) {
  if (id === undefined) sounds = {};
  else delete sounds[id];
}

export const get_audio_urls = (): Readonly<Record<string, AudioUrlRecord>> => sounds;

export const get_audio_url = (id: string): AudioUrlRecord | undefined => sounds[id];
