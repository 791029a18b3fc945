import { v4 as new_id } from 'uuid';
import { create_action, create_reducer } from '#app/store/actions.ts';

/** Properties of the parts that draw a toast's sign; `toast_item.tsx` declares them. */
// biome-ignore lint/suspicious/noEmptyInterface: it is filled where the parts are
export interface ToastSignProps {}

export type ToastPayload = Partial<ToastSignProps> & {
  /** Give one to be able to change or close the toast; else it gets a new one. */
  id?: string;
  /** Message id, or finished text with `disable_intl`. */
  content: string;
  /** Values of the message's placeholders. */
  content_value?: Record<string, string | number>;
  disable_intl?: boolean;
  /** Message id of a second line. */
  tip?: string;
  /** Moving dots follow the text. */
  has_dots?: boolean;
  /** Chooses the sign before the text; other texts, such as "notice", have none. */
  type?: 'success' | 'error' | 'loading' | 'progress' | 'custom' | (string & {});
  /** Milliseconds until it closes (3000 if absent); false keeps it. */
  timeout?: number | false;
  btn?: { text: string; disable_intl?: boolean; on_click: (close: () => void) => void };
  /** 0 to 100, of a "progress" toast. */
  progress?: number;
  close_on_progress_complete?: boolean;
  /** Called with the id once the toast is drawn. */
  get_id?: (id: string) => void;
  on_close?: () => void;
  /** Set by `hide_toast`: the toast is on its way out. */
  closed?: boolean;
};

export type ToastRecord = ToastPayload & {
  id: string;
  /** Tells a toast from the next one with its id, which may come while this one is on its way out. */
  key: string;
};

export const show_toast = create_action<ToastPayload>('tavlon/toast/show_toast');
export const update_toast = create_action<Partial<ToastPayload> & { id: string }>('tavlon/toast/update_toast');
/** Closes a toast with its animation. */
export const hide_toast = create_action<string>('tavlon/toast/hide_toast');
/** Takes a toast away at once. */
export const remove_toast = create_action<string>('tavlon/toast/remove_toast');

type ToastState = { toasts: ToastRecord[] };

const change_toast = ({ toasts }: ToastState, id: string, patch: Partial<ToastPayload>): ToastState => ({
  toasts: toasts.map((toast) => (toast.id === id ? { ...toast, ...patch, id } : toast)),
});

const has_same_text = (one: ToastPayload, other: ToastPayload) =>
  one.content === other.content && JSON.stringify(one.content_value) === JSON.stringify(other.content_value);

/**
 * The shown toasts, newest first. The same notice never stands there twice: when it comes again, the new record of the
 * one that is shown begins its time anew. One on its way out gives way to the new.
 */
export const toast_state = create_reducer<ToastState>({ toasts: [] }, (on) => {
  on(show_toast, (state, payload) => {
    const is_same = (toast: ToastRecord) => toast.id === payload.id || has_same_text(toast, payload);
    const shown = state.toasts.find((toast) => is_same(toast) && !toast.closed);
    if (shown) return change_toast(state, shown.id, {});
    const others = state.toasts.filter((toast) => !is_same(toast));
    return { toasts: [{ ...payload, id: payload.id ?? new_id(), key: new_id() }, ...others] };
  });
  on(update_toast, (state, payload) => change_toast(state, payload.id, payload));
  on(hide_toast, (state, id) => change_toast(state, id, { closed: true }));
  on(remove_toast, ({ toasts }, id) => ({ toasts: toasts.filter((toast) => toast.id !== id) }));
});
