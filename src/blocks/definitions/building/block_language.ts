import { Plyk } from '#plyk';

/** The language of the blocks that are built from now on; some put their words in another order. */
export function set_language(code: string) {
  Plyk.utils.set_language(code);
}

export const is_english = () => Plyk.runtime_data.language === 'en';
