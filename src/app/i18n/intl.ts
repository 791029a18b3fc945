import type { IntlShape } from 'react-intl';

let current: IntlShape | undefined;

/** The editor's root hands in the formatting object of each language it shows. */
export function set_intl(intl: IntlShape) {
  current = intl;
}

/** Formats texts outside components. */
export function get_intl(): IntlShape {
  if (!current) throw new Error('No language is loaded yet.');
  return current;
}
