import { hex_digits } from '#app/utils/texts.ts';

/** Hue in degrees, saturation and brightness in percent. */
export type Hsb = readonly [h: number, s: number, b: number];

/** The colour as "#RRGGBB", moved by the offsets. */
export function adjust_hsb([h, s, b]: Hsb, offsets: { h?: number; s?: number; b?: number } = {}): string {
  const turn = (h + (offsets.h ?? 0)) / 60;
  const saturation = (s + (offsets.s ?? 0)) / 100;
  const value = (255 * (b + (offsets.b ?? 0))) / 100;
  const part = turn - Math.floor(turn);
  const low = value * (1 - saturation);
  const falling = value * (1 - saturation * part);
  const rising = value * (1 - saturation * (1 - part));
  const sectors = [
    [value, rising, low],
    [falling, value, low],
    [low, value, rising],
    [low, falling, value],
    [rising, low, value],
    [value, low, falling],
  ];
  const channels = sectors[Math.floor(turn) % sectors.length] ?? [];
  return `#${hex_digits(channels.map(Math.round)).toUpperCase()}`;
}
