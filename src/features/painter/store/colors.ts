import { colord } from 'colord';

export const PALETTE_THEMES = [
  ['#EA1C1F', '#F97721', '#FBEC1F', '#26D578', '#77DEFF', '#177CEE', '#6C5CDB'],
  ['#A377D9', '#92D5FF', '#86E4D6', '#B7EB7D', '#F4A7C9', '#FDB762', '#FFE27A'],
  ['#FD2F29', '#FF6C1F', '#FFFC41', '#2FF2FE', '#54FEBF', '#8A43FB', '#FD3EC4'],
  ['#052716', '#174528', '#589743', '#D2D024', '#F9A708', '#D85150', '#F9A48F'],
  ['#1C5A4F', '#9AA257', '#C7E1E0', '#5F61A1', '#F15443', '#FBBE41', '#F7996B'],
  ['#91699E', '#E979AC', '#FEDEEB', '#FAC079', '#F8E9C2', '#BCC666', '#E7D277'],
  ['#6F2C07', '#B31B0A', '#D23B1E', '#F9A708', '#FFE4C7', '#969F04', '#6A7608'],
  ['#661ED5', '#9A63FA', '#2AEDF1', '#3744E8', '#3BADF6', '#F41151', '#FED430'],
  ['#000000', '#404040', '#666666', '#8C8C8C', '#B3B3B3', '#D9D9D9', '#FFFFFF'],
];

export const toHex = (color: string) => colord(color).toHex();

export const isSameColor = (a: string, b: string | undefined) => b !== undefined && toHex(a) === toHex(b);

/** `shade` runs from white (0) through the full colour (50) to black (100). */
export type Mix = { hue: number; shade: number };

export const colorFromHueAndSlider = ({ hue, shade }: Mix) =>
  colord({ h: hue, s: Math.min(shade * 2, 100), v: Math.min(200 - shade * 2, 100) }).toHex();

/** Where the two sliders come nearest to a colour. */
export function mixOf(color: string): Mix {
  const { h, s, v } = colord(color).toHsv();
  return { hue: h, shade: v === 0 || s > v ? 100 - v / 2 : s / 2 };
}

const elevenSteps = Array.from({ length: 11 }, (_, step) => step);

export const hueSteps = () => elevenSteps.map((step) => colorFromHueAndSlider({ hue: step * 36, shade: 50 }));

export const shadesOfHue = (hue: number) => elevenSteps.map((step) => colorFromHueAndSlider({ hue, shade: step * 10 }));
