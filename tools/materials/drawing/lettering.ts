import { at, type Drawing, line } from './shapes.ts';

/** The strokes of each sign, 24 wide and 40 high around the origin. Drawn, because an image cannot bring a font. */
const SIGNS: Record<string, string> = {
  0: 'M0 -20C17 -20 17 20 0 20C-17 20 -17 -20 0 -20',
  1: 'M-8 -12L3 -20V20',
  2: 'M-11 -11C-8 -25 14 -22 11 -7C9 1 -4 10 -11 20H12',
  3: 'M-10 -15C0 -27 23 -10 -1 -2C24 2 6 31 -11 15',
  4: 'M6 20V-20L-13 9H14',
  5: 'M10 -20H-8L-10 -2C20 -12 19 32 -11 17',
  6: 'M7 -20C-8 -18 -12 -4 -12 7C-12 25 12 24 12 8C12 -7 -9 -7 -12 6',
  7: 'M-12 -20H12L-4 20',
  8: 'M0 -2C-14 -4 -13 -20 0 -20C13 -20 14 -4 0 -2C-17 0 -16 20 0 20C16 20 17 0 0 -2',
  9: 'M-7 20C8 18 12 4 12 -7C12 -25 -12 -24 -12 -8C-12 7 9 7 12 -6',
  '+': 'M-14 0H14M0 -14V14',
  '−': 'M-14 0H14',
  '×': 'M-11 -11L11 11M11 -11L-11 11',
  '÷': 'M-14 0H14M0 -16v.1M0 16v.1',
  '=': 'M-14 -8H14M-14 8H14',
  '?': 'M-11 -11C-9 -25 14 -23 11 -9C10 -3 0 -2 0 4M0 20v.1',
  A: 'M-14 20L0 -20L14 20M-9 10H9',
  E: 'M11 -20H-10V20H11M-10 0H8',
  G: 'M11 -16C-2 -27 -15 -15 -15 0C-15 24 14 26 14 3H3',
  I: 'M0 -20V20M-8 -20H8M-8 20H8',
  M: 'M-15 20V-20L0 5L15 -20V20',
  N: 'M-12 20V-20L12 20V-20',
  O: 'M0 -20C20 -20 20 20 0 20C-20 20 -20 -20 0 -20',
  R: 'M-11 20V-20H0C16 -20 16 2 0 2H-11M1 2L12 20',
  S: 'M10 -16C-4 -28 -22 -8 0 -1C23 7 5 30 -11 15',
  T: 'M-13 -20H13M0 -20V20',
  U: 'M-12 -20V6C-12 25 12 25 12 6V-20',
  V: 'M-14 -20L0 20L14 -20',
  W: 'M-18 -20L-10 20L0 -6L10 20L18 -20',
  Y: 'M-13 -20L0 2L13 -20M0 2V20',
  Z: 'M-12 -20H12L-12 20H12',
};
const ADVANCE = 42;

/** A line of text, centred on the origin. */
export const lettering = (text: string, colour: string, weight = 9): Drawing =>
  [...text].map((sign, i) => {
    const strokes = SIGNS[sign];
    if (!strokes) throw new Error(`"${sign}" is not drawn yet`);
    return at((i - (text.length - 1) / 2) * ADVANCE, 0, line(strokes, colour, weight));
  });
