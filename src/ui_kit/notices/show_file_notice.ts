import { get_intl } from '#app/i18n/intl.ts';
import { show_snackbar } from './snackbar_state.ts';

/** As many as fit into the notice. */
const MAX_NAMES = 3;

/** A notice in two lines of message ids that says which files it is about. */
export function show_file_notice(title: string, content: string, names: string[]) {
  const text = (id: string) => get_intl().formatMessage({ id });
  const files = [...names.slice(0, MAX_NAMES), ...(names.length > MAX_NAMES ? ['…'] : [])].join(', ');
  const type = 'common';
  if (!files) return show_snackbar({ title, content, type });
  return show_snackbar({ title: text(title), content: `${files} · ${text(content)}`, disable_intl: true, type });
}
