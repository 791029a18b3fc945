import { page_storage } from '../utils/page_storage.ts';
import type { Hsb } from './hsb.ts';
import type { ZuiThemeName } from './kit_colors.ts';

export const ThemeRule = { COMMON: 0, GREEN: 1 } as const;
export type ThemeRule = (typeof ThemeRule)[keyof typeof ThemeRule];

export type ColorTheme = {
  /** Kept in the page's storage and used in message ids. */
  id: `theme/${string}`;
  primary_color: Hsb;
  extra_color: { c: Hsb; n1: Hsb; n2: Hsb };
  rule: ThemeRule;
  /** Fixed colours over the derived ones. Their presence makes a theme a light one. */
  light_theme_colors?: Record<string, string>;
};

const ACCENT_COLORS = {
  N1: [37, 90, 100],
  N2: [30, 90, 100],
  N3: [360, 82, 100],
  N4: [336, 56, 100],
  N5: [292, 72, 100],
  N6: [246, 59, 100],
  N7: [214, 80, 100],
  N8: [204, 84, 100],
  N9: [134, 69, 84],
} satisfies Record<string, Hsb>;

const { N1, N2, N3, N4, N5, N6, N7, N8, N9 } = ACCENT_COLORS;
const { COMMON, GREEN } = ThemeRule;

/** The themes, in the order in which the menu lists them. */
export const THEMES = {
  YELLOW: {
    id: 'theme/yellow',
    primary_color: [50, 84, 100],
    extra_color: { c: N8, n1: N2, n2: N6 },
    rule: COMMON,
    light_theme_colors: {
      a1: '#E0E0E0',
      s1: '#A66100',
      s2: '#D97E00',
      m1: '#FFCE1C',
      m2: '#FFBF0F',
      7: '#F0F0F0',
      8: '#F5F5F5',
      9: '#FAFAFA',
      10: '#BF7000',
    },
  },
  BLUE: { id: 'theme/blue', primary_color: [216, 84, 100], extra_color: { c: N2, n1: N8, n2: N9 }, rule: COMMON },
  GREEN: { id: 'theme/green', primary_color: [150, 84, 72], extra_color: { c: N4, n1: N7, n2: N1 }, rule: GREEN },
  ORANGE: { id: 'theme/orange', primary_color: [22, 82, 100], extra_color: { c: N7, n1: N1, n2: N3 }, rule: COMMON },
  PURPLE: { id: 'theme/purple', primary_color: [270, 84, 100], extra_color: { c: N1, n1: N5, n2: N8 }, rule: COMMON },
  RED: { id: 'theme/red', primary_color: [340, 84, 100], extra_color: { c: N9, n1: N4, n2: N2 }, rule: COMMON },
} satisfies Record<string, ColorTheme>;

export const THEME_STORAGE_KEY = 'tavlon_theme_id';

/** The theme that the user chose, or orange. */
export function get_stored_theme(): ColorTheme {
  const id = page_storage.get(THEME_STORAGE_KEY);
  return Object.values<ColorTheme>(THEMES).find((theme) => theme.id === id) ?? THEMES.ORANGE;
}

/** The component kit calls two of the themes by names of its own. */
export function kit_theme_name(theme: ColorTheme): ZuiThemeName {
  const name = theme.id.replace('theme/', '');
  return ({ purple: 'violet', red: 'pink' }[name] ?? name) as ZuiThemeName;
}

/** The colour's name in usage reports. */
export function theme_display_name(theme: ColorTheme): string {
  const names: Record<string, string> = {
    'theme/yellow': '黄色',
    'theme/blue': '蓝色',
    'theme/green': '绿色',
    'theme/orange': '橙色',
    'theme/purple': '紫色',
    'theme/red': '红色',
  };
  return names[theme.id] ?? '';
}

/**
 * The class of the same weight for a theme: in a light theme every colour key moves `shift` steps towards the main
 * colour and its deeper shades. Takes one class at a time.
 */
export function shift_theme_class(class_text: string, theme: ColorTheme, shift = 2): string {
  if (!theme.light_theme_colors) return class_text;
  return class_text.replace(/-(\d+)(?:\.\d+)?/g, (_, key: string) => {
    const shifted = Number(key) - shift;
    if (shifted >= 0) return `-${shifted}`;
    return shifted === -1 ? '-m1' : '-m2';
  });
}
