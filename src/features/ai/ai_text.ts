/*
 * Looks up message ids in one domain and fills their {name} slots; an id without a message is
 * returned as the text.
 */
import { get_domain_messages, MessageDomain } from '#app/i18n/i18n_core.ts';

const text_of =
  (domain: MessageDomain) =>
  (id: string, values: Record<string, string | number> = {}) =>
    (get_domain_messages(domain).messages[id] ?? id).replace(/\{(\w+)\}/g, (_, name: string) => String(values[name]));

/** The names of what is built in. */
export const ai_text = text_of(MessageDomain.VelmoraAI);

export const lab_text = text_of(MessageDomain.AILab);
