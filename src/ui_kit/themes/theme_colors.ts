import { adjust_hsb, type Hsb } from '#app/themes/hsb.ts';
import { type ColorTheme, ThemeRule } from '#app/themes/themes.ts';

type StepKey = 0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9;
type GreyKey = 't' | 't7' | 't5' | 't3' | 't1';
type AccentKey = 'c' | 'n1' | 'n2';
type AlwaysKey = `${StepKey}` | '10' | GreyKey | 'm1' | 'm2' | AccentKey | `${AccentKey}-${'h' | 'p'}`;
type LightKey = 'a1' | 's1' | 's2';
export type ColorKey = AlwaysKey | LightKey;

/** Colour key to colour text. The order of the keys is that of the theme classes: later ones win. */
export type ThemeColorTable = Readonly<Record<AlwaysKey, string> & Partial<Record<LightKey, string>>>;

type SaturationAndBrightness = [s: number, b: number];

/** Saturation and brightness of the tints and shades, from those of the main colour. */
const tints: Record<ThemeRule, (s: number, b: number) => Record<StepKey | 'm1' | 'm2', SaturationAndBrightness>> = {
  [ThemeRule.COMMON]: (s, b) => ({
    0: [s, b],
    1: [s + (12 * -s) / 84, b],
    2: [s + (24 * -s) / 84, b],
    3: [s + (36 * -s) / 84, b],
    4: [s + (48 * -s) / 84, b],
    5: [s + (60 * -s) / 84, b],
    6: [s + (65 * -s) / 84, b],
    7: [s + (70 * -s) / 84, b],
    8: [s + (75 * -s) / 84, b],
    9: [s + (80 * -s) / 84, b],
    m2: [s + (10 * s) / 84, b - 10],
    m1: [s + (5 * s) / 84, b - 5],
  }),
  [ThemeRule.GREEN]: (s, b) => ({
    0: [s, b],
    1: [s - 4, b + 6],
    2: [s - 8, b + 12],
    3: [s - 40, b + 14],
    4: [s - 47, b + 16],
    5: [s - 54, b + 18],
    6: [s - 61, b + 20],
    7: [s - 68, b + 22],
    8: [s - 75, b + 24],
    9: [s - 82, b + 26],
    m2: [s + 10, b - 10],
    m1: [s + 5, b - 5],
  }),
};

const greys: Record<GreyKey, SaturationAndBrightness> = {
  t: [15, 15],
  t7: [15, 35],
  t5: [15, 55],
  t3: [15, 75],
  t1: [7, 87],
};

export function derive_theme_colors(theme: ColorTheme): ThemeColorTable {
  const [hue, s, b] = theme.primary_color;
  const { m2, m1, ...steps } = tints[theme.rule](s, b);
  const table: Record<string, string> = {};
  for (const [key, [saturation, brightness]] of Object.entries({ ...steps, ...greys, m2, m1 }))
    table[key] = adjust_hsb([hue, saturation, brightness]);
  table[10] = '#fff';
  Object.assign(table, theme.light_theme_colors);
  for (const [key, accent] of Object.entries<Hsb>(theme.extra_color)) {
    table[key] = adjust_hsb(accent);
    table[`${key}-h`] = adjust_hsb(accent, { s: 5, b: -5 });
    table[`${key}-p`] = adjust_hsb(accent, { s: 10, b: -10 });
  }
  return table as ThemeColorTable;
}

/** "rgba(r,g,b)", or with an alpha "rgba(r,g,b,a)", of a colour written with three or six digits. */
export function hex_to_rgba(hex: string, alpha?: number): string {
  const digits = hex.length === 4 ? hex.replace(/[^#]/g, '$&$&') : hex;
  const channels = [1, 3, 5].map((start) => Number.parseInt(digits.slice(start, start + 2), 16));
  return `rgba(${[...channels, alpha ?? []].flat().join(',')})`;
}
