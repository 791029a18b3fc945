import { hue_colours } from './theme.ts';

/** Texts that are the same in every language. */
const signs = {
  MATH_TRIG_SIN: 'sin',
  MATH_TRIG_COS: 'cos',
  MATH_TRIG_TAN: 'tan',
  MATH_TRIG_ASIN: 'asin',
  MATH_TRIG_ACOS: 'acos',
  MATH_TRIG_ATAN: 'atan',
};

const body_colours = Object.fromEntries(Object.entries(hue_colours).map(([key, { fill }]) => [key, fill]));

/** Texts, colours and icon addresses by key. Language packs are merged over it, key by key. */
export const Msg: Record<string, string> = { ...body_colours, ...signs };

const REFERENCE = /%\{BKY_(\w+)\}/g;

/** Fills in every "%{BKY_KEY}" of a text; an unknown key stays as it stands, so that it can be seen. */
export function resolve_messages(text: string): string {
  return text.includes('%{') ? text.replace(REFERENCE, (reference, key: string) => Msg[key] ?? reference) : text;
}
