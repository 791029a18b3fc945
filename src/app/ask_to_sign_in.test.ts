/*
 * Runs with_user against the app's store and events, with the sign-in dialog answered by the test.
 * Work is started but not awaited until the dialog flag is up and answered, because with_user
 * settles only after the dialog has closed.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { action_set_user_info_state } from '#features/cloud/userinfo_state.ts';
import { SignedOut, with_user } from './ask_to_sign_in.ts';
import { app_events } from './events/app_events.ts';
import { was_told } from './http/told_errors.ts';
import { app_store } from './store/app_store.ts';
import { close_dialog } from './store/dialog_state.ts';

const { dispatch, get_state } = app_store;
const is_asking = () => vi.waitFor(() => expect(get_state().dialog_state.display.sign_in).toBe(true));

function answer(signs_in: boolean) {
  // The second attempt reads is_login again, and the event is what turns the shared answer true,
  // so both must come before the dialog closes.
  if (signs_in) dispatch(action_set_user_info_state({ is_login: true }));
  if (signs_in) app_events.emit('sign_in_success');
  dispatch(close_dialog({ dialog_type: 'sign_in' }));
}

/** Which servers still take the user for nobody. */
let session_has_ended = false;
const work = vi.fn(async () => {
  // Only an error that axios recognises as its own, with status 401, counts as signed out.
  if (session_has_ended) throw Object.assign(new Error('401'), { isAxiosError: true, response: { status: 401 } });
  return 'done';
});

beforeEach(() => {
  vi.stubGlobal('navigator', { userAgent: '' });
  work.mockClear();
});

test.each([
  ['nobody is signed in', false, 1],
  ['only the server knows that the session has ended', true, 2],
])('while %s, two who need a user ask once, and go on after the sign-in', async (_, is_login, calls) => {
  dispatch(action_set_user_info_state({ is_login }));
  session_has_ended = is_login;
  const both = Promise.all([with_user(work), with_user(work)]);
  await is_asking();
  // The server has to accept the user before the answer, since a second 401 would go straight to
  // the caller.
  session_has_ended = false;
  answer(true);
  expect(await both).toEqual(['done', 'done']);
  // With is_login false the first attempt throws before it reaches work, so two callers make 2
  // calls; with an ended session each fails once and repeats, which makes 4.
  expect(work).toHaveBeenCalledTimes(2 * calls);
});

test('whoever closes the dialog is not asked again by a caller further out', async () => {
  dispatch(action_set_user_info_state({ is_login: false }));
  const outcome = with_user(() => with_user(work)).catch((error) => error);
  await is_asking();
  answer(false);
  const error = await outcome;
  expect(error).toBeInstanceOf(SignedOut);
  expect(was_told(error)).toBe(true);
  expect(get_state().dialog_state.display.sign_in).toBeUndefined();
});
