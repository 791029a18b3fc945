import { clamp } from '#app/utils/numbers.ts';
import { to_usual_width } from '#app/utils/texts.ts';

export const to_hex_pair = (n: number) => n.toString(16).padStart(2, '0').toUpperCase();

/** Reads "#FF7B2E", with or without its sign; any other text is black. */
export function hex_to_rgb(text: string) {
  const digits = text.match(/^#?([\da-f]{6})$/i)?.[1] ?? '000000';
  const [r, g, b] = [0, 2, 4].map((at) => Number.parseInt(digits.slice(at, at + 2), 16));
  return { r, g, b };
}

/** What is typed into a field for red, green or blue; nothing when the old value is to stay. */
export function read_channel_text(text: string) {
  if (!text.trim()) return 0;
  const value = Number.parseInt(to_usual_width(text), 10);
  return Number.isNaN(value) ? undefined : clamp(value, 0, 255);
}

/** What is typed into the field for the whole colour; nothing when the old text is to stay. */
export function read_hex_text(text: string) {
  const typed = to_usual_width(text).trim().replace(/^#/, '');
  const digits = typed.toLowerCase();
  if (!/^[\da-f]{0,6}$/.test(digits)) return undefined;
  return digits.length === 6 ? digits : typed;
}
