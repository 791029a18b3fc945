import { get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';

/** A text that programs show, in the user's language. */
export const function_message = (key: string) =>
  get_domain_messages(MessageDomain.DefaultFunction).messages[key] ?? key;
