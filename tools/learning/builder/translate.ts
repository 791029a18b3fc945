import { Converter } from 'opencc-js';
import type { Language, Work } from '../source/work.ts';

const to_traditional = Converter({ from: 'cn', to: 'twp' });

/** Gives the texts of a work in a language. Numbers and signs need no translation. */
export const translator =
  ({ name, zh }: Pick<Work, 'name' | 'zh'>, language: Language) =>
  (text: string): string => {
    if (!zh || language === 'en' || !/[a-z]{2}/i.test(text)) return text;
    const chinese = zh[text];
    if (chinese === undefined) throw new Error(`${name}: "${text}" has no translation`);
    return language === 'tw' ? to_traditional(chinese) : chinese;
  };
