import { expect, test } from 'vitest';
import { type ColorTheme, shift_theme_class, THEMES } from '#app/themes/themes.ts';
import { get_zui_color } from './kit_theme.ts';
import { theme_class_rules } from './theme_classes.ts';
import { type ColorKey, derive_theme_colors, hex_to_rgba } from './theme_colors.ts';

test.each<[keyof typeof THEMES, Partial<Record<ColorKey, string>>]>([
  ['ORANGE', { 0: '#FF7B2E', 1: '#FF8D4C', 10: '#fff', t1: '#DED4CE', m2: '#E66013', c: '#338BFF', 'n2-p': '#E61212' }],
  ['BLUE', { 6: '#CFE2FF', t5: '#77808C', m1: '#1B71F2', 'c-p': '#E67300' }],
  ['GREEN', { 2: '#33D685', 3: '#7BDBAB', 9: '#F5FAF7', m2: '#099E54', 'n1-h': '#247EF2' }],
  ['YELLOW', { 0: '#FFDB29', 7: '#F0F0F0', 10: '#BF7000', m1: '#FFCE1C', s2: '#D97E00', n2: '#7869FF' }],
  ['PURPLE', { 4: '#D1A3FF', t: '#232126', 'n1-p': '#CC29E6' }],
  ['RED', { 8: '#FFE8F0', t3: '#BFA3AC', 'n2-h': '#F27F0C' }],
])('the colours of %s come from its main colour', (name, colors) => {
  expect(derive_theme_colors(THEMES[name])).toMatchObject(colors);
});

function rules_of(theme: ColorTheme) {
  const is_light = theme.light_theme_colors !== undefined;
  return theme_class_rules(derive_theme_colors(theme), is_light).split('\n');
}

test('of two theme classes the one of the later key wins', () => {
  const order = '0 1 2 3 4 5 6 7 8 9 10 t t7 t5 t3 t1 m2 m1 a1 s1 s2 c c-h c-p n1 n1-h n1-p n2 n2-h n2-p'.split(' ');
  const rules = rules_of(THEMES.YELLOW);
  const places = order.map((key) => rules.findIndex((rule) => rule.startsWith(`.th1-text-${key} {`)));
  expect(places).toEqual(order.map((_, index) => index * 26 + 2));
});

test.each<[ColorTheme, string]>([
  [THEMES.ORANGE, '.th1-bg-0 { background-color: #FF7B2E; fill: #FF7B2E !important; }'],
  [THEMES.ORANGE, '.th1-border-impt-selected-c-h.selected { border-color: #247EF2 !important; }'],
  [THEMES.ORANGE, '.th1-svg-text-inside-10 > text { fill: #fff; }'],
  [THEMES.YELLOW, '.th1-border-7 { border-color: #FFF5C2; }'],
  [THEMES.YELLOW, '.th1-border-hover-1:hover { border-color: #FFCE1C; }'],
  [THEMES.YELLOW, '.th1-border-0 { border-color: #FFBF0F; }'],
  [THEMES.YELLOW, '.th1-border-s2 { border-color: #D97E00; }'],
  [THEMES.YELLOW, '.th2-bg-n1 {background-color:#FF8C19}'],
])('$id has the rule %s', (theme, rule) => {
  expect(rules_of(theme)).toContain(rule);
});

test.each<[string, number | undefined, string]>([
  ['th1-bg-hover-4', undefined, 'th1-bg-hover-2'],
  ['th1-bg-1', undefined, 'th1-bg-m1'],
  ['th1-text-2', 4, 'th1-text-m2'],
  ['th1-border-impt-7', -2, 'th1-border-impt-9'],
  ['th1-text-t7', undefined, 'th1-text-t7'],
])('in the light theme %s moved by %s is %s, elsewhere it stays', (name, shift, moved) => {
  expect(shift_theme_class(name, THEMES.YELLOW, shift)).toBe(moved);
  expect(shift_theme_class(name, THEMES.RED, shift)).toBe(name);
});

test('colours are told as channels', () => {
  expect([hex_to_rgba('#fff'), hex_to_rgba('#FF7B2E', 0.5)]).toEqual(['rgba(255,255,255)', 'rgba(255,123,46,0.5)']);
});

test.each([
  ['orange', 'theme-color-0', 'ff7829'],
  ['yellow', 'theme-color-ys2', 'd97e00'],
  ['orange', 'theme-color-s1-1', 'f29a0c'],
  ['blue', 'theme-color-c2', 'e67300'],
  ['blue', 'theme-color-ys2', ''],
] as const)('the kit colour %s %s is "%s"', (theme, token, color) => {
  expect(get_zui_color(theme, token, '16')).toBe(color);
});
