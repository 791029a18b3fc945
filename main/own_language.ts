import { app } from 'electron';

export type Text = { en: string; zh: string; 'zh-TW': string; fr: string };

/** In the language of the system: the page knows the user's, but may be gone. */
export function in_own_language(text: Text) {
  const language = app.getLocale();
  return text[language as keyof Text] ?? text[language.slice(0, 2) as keyof Text] ?? text.en;
}
