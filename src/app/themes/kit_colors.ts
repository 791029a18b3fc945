/** Names of the component kit's themes. */
export type ZuiThemeName = 'orange' | 'blue' | 'green' | 'yellow' | 'violet' | 'pink';

/** Supplementary colours 1 to 9: the colour and two deeper steps. */
const supplementary = [
  ['255,167,1', '242,154,12', '230,142,0'],
  ['255,140,26', '242,127,12', '230,115,0'],
  ['255,47,47', '242,31,33', '230,18,18'],
  ['255,112,169', '242,94,153', '230,78,139'],
  ['231,71,255', '218,56,242', '205,41,230'],
  ['120,105,255', '103,87,242', '87,71,230'],
  ['51,141,255', '36,127,242', '23,114,230'],
  ['41,169,255', '27,156,242', '14,143,230'],
  ['66,213,101', '52,201,88', '40,189,76'],
];

const keys = '0 1 2 3 4 5 6 7 8 9 10 n1 n2 t t1 t3 t5 t7 ys1 ys2 a1'.split(' ');

/** Red, green and blue for each of the keys, and which supplementary colours the theme uses as s1, s2 and c. */
const themes: Record<ZuiThemeName, { colors: string; s1: number; s2: number; c: number }> = {
  orange: {
    colors:
      '255,120,41 255,139,71 255,158,102 255,177,133 255,197,163 255,216,194 255,224,207 255,232,219 255,240,232 255,249,245 255,255,255 242,109,31 230,95,18 38,35,33 223,214,208 191,173,163 140,127,119 89,81,76',
    s1: 1,
    s2: 3,
    c: 7,
  },
  blue: {
    colors:
      '41,126,255 71,144,255 102,165,255 133,184,255 163,201,255 194,218,255 207,226,255 219,234,255 232,241,255 245,249,255 255,255,255 27,112,242 14,99,230 33,35,38 208,214,223 163,174,191 119,128,140 76,81,89',
    s1: 8,
    s2: 9,
    c: 2,
  },
  green: {
    colors:
      '30,184,108 40,199,119 51,214,133 123,219,171 41,224,183 161,230,195 181,235,208 201,240,221 223,245,234 245,250,247 255,255,255 19,171,95 9,158,84 33,38,35 247,247,247 163,191,177 119,140,130 76,89,83',
    s1: 7,
    s2: 1,
    c: 4,
  },
  yellow: {
    colors:
      '255,219,41 255,224,71 255,230,102 255,235,133 255,240,163 255,245,194 255,247,207 240,240,240 245,245,245 250,250,250 191,112,0 255,206,28 255,191,15 26,25,22 223,220,208 191,186,163 140,137,119 89,87,76 166,97,0 217,126,0 224,224,224',
    s1: 2,
    s2: 6,
    c: 8,
  },
  violet: {
    colors:
      '148,41,255 163,71,255 179,102,255 194,133,255 209,163,255 224,194,255 231,207,255 237,219,255 246,237,255 250,245,255 255,255,255 134,27,242 122,14,230 35,33,38 215,208,223 177,163,191 130,119,140 83,76,89',
    s1: 5,
    s2: 8,
    c: 1,
  },
  pink: {
    colors:
      '255,41,112 255,71,133 255,102,153 255,133,173 255,163,194 255,194,214 255,207,223 255,219,231 255,232,240 255,245,248 255,255,255 242,27,98 230,14,86 38,33,34 223,208,213 191,163,172 140,119,126 89,76,80',
    s1: 4,
    s2: 2,
    c: 9,
  },
};

function token_table({ colors, ...accents }: (typeof themes)[ZuiThemeName]): Record<string, string> {
  const table: Record<string, string> = {};
  for (const [index, color] of colors.split(' ').entries()) table[`theme-color-${keys[index]}`] = color;
  for (const [name, index] of Object.entries(accents))
    for (const [step, color] of (supplementary[index - 1] ?? []).entries())
      table[name === 'c' ? `theme-color-c${step || ''}` : `theme-color-${name}-${step}`] = color;
  return table;
}

/** Each kit theme's colour tokens ("theme-color-0" …): red, green and blue joined by commas. */
export const kit_colors = Object.fromEntries(
  Object.entries(themes).map(([name, theme]) => [name, token_table(theme)]),
) as Record<ZuiThemeName, Record<string, string>>;
