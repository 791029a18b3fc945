import { get_translation } from './cloud_ai_requests.ts';

/** `from` and `to` are the service's language codes, `src` and `dst` the two texts. */
export type Translation = { from: string; to: string; src: string; dst: string };

const MAX_LENGTH = 200;

const language_codes: Record<string, string | undefined> = {
  chinese: 'zh',
  english: 'en',
  classical_chinese: 'wyw',
  french: 'fra',
  spanish: 'spa',
  japanese: 'jp',
};

/** For the life of the page: the service limits the requests of a day. */
const cache = new Map<string, Translation>();

/** As much of a text as the service takes. */
export const request_text = (text: string) => text.slice(0, MAX_LENGTH);

export async function translate_text(text: string, language: string): Promise<Translation | undefined> {
  const q = request_text(text);
  const to = language_codes[language] ?? 'en';
  // Chinese that is to become Chinese can only be classical.
  const from = to === 'zh' && /^[\u0100-\uffff]+$/.test(q) ? 'wyw' : 'auto';
  const key = [from, to, q].join();
  const translation = cache.get(key) ?? (await get_translation({ q, from, to }));
  if (translation) cache.set(key, translation);
  return translation;
}
