/** Texts, colours and icon URLs by key. Language packs are merged over it, key by key. */
export const Msg: Record<string, string> = {};

const REFERENCE = /%\{BKY_(\w+)\}/g;

/** Fills in every "%{BKY_KEY}" of a text; an unknown key stays as it stands, so that it can be seen. */
export function resolve_messages(text: string): string {
  return text.includes('%{') ? text.replace(REFERENCE, (reference, key: string) => Msg[key] ?? reference) : text;
}
