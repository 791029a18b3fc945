import type { ColorKey, ThemeColorTable } from './theme_colors.ts';

/** Class family, what follows the class in the selector, and the declarations with C for the colour, B for the border. */
const families: [name: string, condition: string, declarations: string][] = [
  ['bg', '', 'background-color: C; fill: C !important;'],
  ['bg-impt', '', 'background-color: C !important; fill: C !important;'],
  ['text', '', 'color: C !important;'],
  ['border', '', 'border-color: B;'],
  ['border-impt', '', 'border-color: B !important;'],
  ['bg-hover', ':hover', 'background-color: C; fill: C;'],
  ['bg-impt-hover', ':hover', 'background-color: C !important; fill: C;'],
  ['text-hover', ':hover', 'color: C !important;'],
  ['border-hover', ':hover', 'border-color: B;'],
  ['border-impt-hover', ':hover', 'border-color: B !important;'],
  ['bg-active', ':active', 'background-color: C !important; fill: C !important;'],
  ['text-active', ':active', 'color: C !important;'],
  ['border-active', ':active', 'border-color: B;'],
  ['border-impt-active', ':active', 'border-color: B !important;'],
  ['bg-focus', ':focus', 'background-color: C !important; fill: C !important;'],
  ['text-focus', ':focus', 'color: C !important;'],
  ['border-focus', ':focus', 'border-color: B;'],
  ['border-impt-focus', ':focus', 'border-color: B !important;'],
  ['bg-selected', '.selected', 'background-color: C !important; fill: C !important;'],
  ['text-selected', '.selected', 'color: C !important;'],
  ['border-selected', '.selected', 'border-color: B;'],
  ['border-impt-selected', '.selected', 'border-color: B !important;'],
  ['input_slider_thumb', '::-webkit-slider-thumb', 'background: C !important;'],
  ['selected', '::selection', 'background-color: C;'],
  ['svg-text-inside', ' > text', 'fill: C;'],
  ['text-placeholder', '::placeholder', 'color: C !important;'],
];

/** Borders of a light theme are two steps stronger, or they would not be seen. */
function border_color(colors: ThemeColorTable, key: ColorKey, is_light: boolean) {
  const step = Number(key);
  if (!is_light || Number.isNaN(step)) return colors[key];
  if (step >= 2) return colors[`${step - 2}` as ColorKey];
  return step === 1 ? colors.m1 : colors.m2;
}

/** The rules of all theme classes ("th1-bg-0" …), key by key: with two classes of one family the later key wins. */
export function theme_class_rules(colors: ThemeColorTable, is_light: boolean): string {
  const rules = Object.entries(colors).flatMap(([key, color]) => {
    const border = border_color(colors, key as ColorKey, is_light);
    return families.map(([name, condition, declarations]) => {
      const body = declarations.replace(/\b[CB]\b/g, (mark) => (mark === 'C' ? color : `${border}`));
      return `.th1-${name}-${key}${condition} { ${body} }`;
    });
  });
  return [...rules, `.th2-bg-n1 {background-color:${colors.n1}}`].join('\n');
}
