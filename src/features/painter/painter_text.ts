import { get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';

/** A text of the painter in the editor's language. */
export const painter_text = (id: string) => get_domain_messages(MessageDomain.Painter2).messages[id] ?? id;
