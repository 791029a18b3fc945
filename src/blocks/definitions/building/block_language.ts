let language = '';

/** Blocks that put their words in another order in another language read this when they are built. */
export function set_language(code: string) {
  language = code;
}

export const get_language = () => language;

export const is_english = () => language === 'en';
