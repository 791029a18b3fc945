import { expect, test } from 'vitest';
import { added_texts } from '#app/i18n/added_texts.ts';
import { load_language_pack, set_language_code } from '#app/i18n/i18n_core.ts';
import { function_message } from './messages.ts';

test("a block's notice has the text that its feature brings, in the user's language", async () => {
  added_texts.add({ TOO_COLD: { zh: '太冷了', tw: '太冷了', en: 'Too cold', fr: 'Trop froid' } });
  set_language_code('fr');
  await load_language_pack();
  expect(function_message('TOO_COLD')).toBe('Trop froid');
});
