import { v4 as new_id } from 'uuid';
import { create_action, create_reducer } from '#app/store/actions.ts';

export type SnackbarPayload = {
  id?: string;
  /** First line of a "common" snackbar: message id, or finished text with `disable_intl`. */
  title?: string;
  content: string;
  /** "save": one line, whose `content` is always a message id. "common": title and text. */
  type?: 'save' | 'common';
  /** Milliseconds until it closes (10000 if absent); false keeps it. */
  timeout?: number | false;
  disable_intl?: boolean;
  /** Called with the id once the snackbar is drawn. */
  get_id?: (id: string) => void;
  on_close?: () => void;
};

export type SnackbarRecord = SnackbarPayload & { id: string };

export const show_snackbar = create_action<SnackbarPayload>('tavlon/snackbar/show_snackbar');
export const hide_snackbar = create_action<string>('tavlon/snackbar/hide_snackbar');

/** The shown snackbars, newest first. */
export const snackbar_state = create_reducer<{ snackbars: SnackbarRecord[] }>({ snackbars: [] }, (on) => {
  on(show_snackbar, ({ snackbars }, payload) => ({
    snackbars: [{ ...payload, id: payload.id ?? new_id() }, ...snackbars],
  }));
  on(hide_snackbar, ({ snackbars }, id) => ({ snackbars: snackbars.filter((snackbar) => snackbar.id !== id) }));
});
