import { list_names } from '#app/i18n/i18n_core.ts';
import { get_intl } from '#app/i18n/intl.ts';
import { show_snackbar } from './snackbar_state.ts';

/** As many as fit into the notice. */
const MAX_NAMES = 3;

/** The text, after the names of the files that it is about. */
export function about_files(names: string[], text: string) {
  const shown = names.length > MAX_NAMES ? [...names.slice(0, MAX_NAMES), '…'] : names;
  return shown.length > 0 ? `${list_names(shown)} · ${text}` : text;
}

/** A notice in two lines of message ids that says which files it is about. */
export function show_file_notice(title: string, content: string, names: string[]) {
  const text = (id: string) => get_intl().formatMessage({ id });
  const type = 'common';
  if (names.length === 0) return show_snackbar({ title, content, type });
  return show_snackbar({ title: text(title), content: about_files(names, text(content)), disable_intl: true, type });
}
