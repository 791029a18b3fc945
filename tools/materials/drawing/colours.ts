export const INK = '#2C1440';
export const WHITE = '#FFFFFF';
export const CREAM = '#FFEFD6';
export const SKIN = '#FFD2AE';
export const RED = '#F4524D';
export const ORANGE = '#FF8A45';
export const AMBER = '#FFB54D';
export const YELLOW = '#FFD43F';
export const LIME = '#A6DB4F';
export const GREEN = '#4CC26B';
export const TEAL = '#35BFAE';
export const SKY = '#6CCBF7';
export const BLUE = '#4A90F0';
export const NAVY = '#414E9E';
export const PURPLE = '#8A58CC';
export const LILAC = '#C3A6F0';
export const PINK = '#FF8FB8';
export const BROWN = '#A9683F';
export const TAN = '#E0A96D';
export const STEEL = '#BCC6DE';
export const SLATE = '#6B7194';

export const RAINBOW = [RED, ORANGE, YELLOW, GREEN, SKY, PURPLE];

const channels = (colour: string) => [1, 3, 5].map((i) => Number.parseInt(colour.slice(i, i + 2), 16));
const to_hex = (values: number[]) => `#${values.map((v) => Math.round(v).toString(16).padStart(2, '0')).join('')}`;

export function mix(from: string, to: string, amount: number) {
  const target = channels(to);
  return to_hex(channels(from).map((value, i) => value + ((target[i] ?? 0) - value) * amount));
}

export const tint = (colour: string, amount = 0.35) => mix(colour, WHITE, amount);

/** Darker, fuller and a little towards violet, so that no shade turns grey. */
export const shade = (colour: string) =>
  to_hex(channels(colour).map((value, i) => 255 * (value / 255) ** 1.25 * ([0.92, 0.89, 0.95][i] ?? 1)));

/** Half a shade: for backgrounds, which must stay calmer than actors. */
export const dim = (colour: string) => mix(colour, shade(colour), 0.5);
