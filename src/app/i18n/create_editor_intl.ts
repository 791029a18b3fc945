import { createIntl, type IntlShape } from 'react-intl';
import type { LanguageBundle } from './i18n_core.ts';

/** Plurals may lack the case "other", and texts hold plain "<" signs. */
const PATTERN_OPTIONS = { requiresOtherClause: false, ignoreTag: true };

/** Formats message ids of one language. An id without a text, or whose values are not all given, shows as the id. */
export function create_editor_intl({ intl_lang_name, tavlon_language }: LanguageBundle): IntlShape {
  let failed = false;
  const intl = createIntl({
    locale: intl_lang_name,
    messages: tavlon_language,
    fallbackOnEmptyString: false,
    onError: () => {
      failed = true;
    },
  });
  const formatMessage = (descriptor: { id?: string }, values?: Record<string, never>) => {
    failed = false;
    const text = intl.formatMessage(descriptor, values, PATTERN_OPTIONS);
    return failed ? descriptor.id : text;
  };
  return { ...intl, formatMessage: formatMessage as IntlShape['formatMessage'] };
}
