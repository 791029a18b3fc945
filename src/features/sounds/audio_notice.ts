import { get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';

/** Shows a text of the language pack's `audio` section; what is no id of it is shown as it is. */
export function show_audio_notice(id: string, type: 'notice' | 'error') {
  const content = get_domain_messages(MessageDomain.Audio).messages[id] ?? id;
  app_store.dispatch(show_toast({ content, type, disable_intl: true }));
}
