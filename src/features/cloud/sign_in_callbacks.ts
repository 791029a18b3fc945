/** How whoever opens the dialog "sign_in" learns of its end: fill a slot just before opening it. */

export const SignInResult = { SUCCESS: 0, CLOSE: 1 } as const;
type SignInResult = (typeof SignInResult)[keyof typeof SignInResult];

const slots = new Map<SignInResult, () => void>();

export const set_sign_in_success_callback = (callback: () => void) => void slots.set(SignInResult.SUCCESS, callback);
export const set_sign_in_close_callback = (callback: () => void) => void slots.set(SignInResult.CLOSE, callback);

/** Empties both slots, so that no later sign-in runs a callback of this one. */
export function run_sign_in_callback(result: SignInResult) {
  const callback = slots.get(result);
  slots.clear();
  callback?.();
}
