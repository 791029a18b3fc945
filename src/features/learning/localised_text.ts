import { get_language } from '#app/i18n/i18n_core.ts';

/** Plain text, or the JSON of an object with the keys "zh", "tw" and "en". */
export type LocalisedText = string;

/** A language without an entry of its own reads the English one. */
export function localise(text: LocalisedText, language = get_language()): string {
  try {
    const entries = JSON.parse(text);
    const entry = entries[language] ?? entries.en;
    return typeof entry === 'string' ? entry : text;
  } catch {
    return text;
  }
}
