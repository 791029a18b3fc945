import { create_registry } from '../registry.ts';

/** The texts that a feature brings itself, by message id or, for blocks, by key. No language may lack one. */
export const added_texts = create_registry<Record<'zh' | 'tw' | 'en' | 'fr', string>>('text');

export const added_texts_in = (code: string): Record<string, string> =>
  Object.fromEntries(
    [...added_texts.entries].map(([id, texts]) => [id, texts[code as keyof typeof texts] ?? texts.zh]),
  );
