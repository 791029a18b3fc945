import { isAxiosError } from 'axios';
import { show_toast } from '#app/store/toast_state.ts';
import { is_desktop_offline_mode } from './desktop/desktop_bridge.ts';
import { app_events } from './events/app_events.ts';
import { mark_as_told, was_told } from './http/told_errors.ts';
import { app_store } from './store/app_store.ts';
import { show_until_closed } from './store/show_until_closed.ts';

let question: Promise<boolean> | undefined;

async function show_question() {
  let has_signed_in = false;
  const on_success = () => {
    has_signed_in = true;
  };
  app_events.on('sign_in_success', on_success);
  await show_until_closed('sign_in');
  app_events.off('sign_in_success', on_success);
  question = undefined;
  return has_signed_in;
}

/**
 * Lets the user sign in, and tells whether that has happened once the dialog is gone. Whoever asks while it is open gets
 * the same answer. The offline mode has no accounts, and says so.
 */
export async function ask_to_sign_in() {
  if (is_desktop_offline_mode()) {
    app_store.dispatch(show_toast({ content: 'sign_in_dialog/offline' }));
    return false;
  }
  question ??= show_question();
  return question;
}

/** Whether somebody is signed in, or signs in when asked to. */
export const has_user = async () => app_store.get_state().userinfo_state.is_login || ask_to_sign_in();

export class SignedOut extends Error {}

export const is_signed_out = (error: unknown) =>
  error instanceof SignedOut || (isAxiosError(error) && error.response?.status === 401);

/**
 * Does what needs a user. When nobody is signed in, or any server says so, the user is asked to, and it is done after
 * that. Without a sign-in, or when the user is not to be asked just then, it rejects.
 */
export async function with_user<T>(work: () => Promise<T>, may_ask = () => true): Promise<T> {
  const attempt = async () => {
    if (!app_store.get_state().userinfo_state.is_login) throw new SignedOut();
    return work();
  };
  try {
    return await attempt();
  } catch (error) {
    if (!is_signed_out(error) || was_told(error) || !may_ask()) throw error;
    if (await ask_to_sign_in()) return attempt();
    mark_as_told(error);
    throw error;
  }
}
