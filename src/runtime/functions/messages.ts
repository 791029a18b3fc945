import { added_texts_in } from '#app/i18n/added_texts.ts';
import { get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';

/** A text that programs show, in the user's language. */
export function function_message(key: string) {
  const { lang, messages } = get_domain_messages(MessageDomain.DefaultFunction);
  return messages[key] ?? added_texts_in(lang)[key] ?? key;
}

/** Tells why a block has done nothing; the program goes on. */
export function show_function_notice(key: string, type: 'notice' | 'error', timeout?: number) {
  app_store.dispatch(show_toast({ content: function_message(key), type, timeout, disable_intl: true }));
}
