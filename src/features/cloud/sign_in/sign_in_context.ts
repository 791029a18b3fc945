import { createContext, useContext } from 'react';
import type { AccountInfo } from '../account/velmora_auth.ts';

export const SignInView = { REGISTER: 0, LOGIN: 1, FORGET_PASSWORD: 2 } as const;
export type SignInView = (typeof SignInView)[keyof typeof SignInView];

/** What all views of the dialog share. */
type SignInShared = {
  /** When a code was last sent: the countdown carries over from view to view. */
  smsTimeStamp: number;
  on_code_sent(): void;
  /** Says where the code appears, where it is not sent to the phone. */
  code_hint?: string;
  /** What was typed last as the phone number, or in its place: a new account or password is for the same one. */
  phone: string;
  keep_phone(typed: string): void;
  switch_view(view: SignInView): void;
  on_signed_in(account: AccountInfo): void;
  report(name: string): void;
};

export const SignInContext = createContext<SignInShared | undefined>(undefined);

export const useSignIn = () => useContext(SignInContext) as SignInShared;
