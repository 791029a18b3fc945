import { kit_colors } from '#app/themes/kit_colors.ts';
import { type ColorTheme, kit_theme_name, THEMES } from '#app/themes/themes.ts';
import { derive_theme_colors } from './theme_colors.ts';

const declarations = (prefix: string, colors: Readonly<Record<string, string>>) =>
  Object.entries(colors).map(([key, color]) => `${prefix}${key}: ${color};`);

/**
 * Custom properties of all six themes for the style sheets: `--c-0` … are the editor's colours, `--theme-color-0` …
 * the component kit's, as channels. The two differ a little, and both are meant as they are.
 */
export function theme_properties(): string {
  return Object.values<ColorTheme>(THEMES)
    .map((theme) => {
      const name = kit_theme_name(theme);
      const start = theme === THEMES.ORANGE ? ':root, ' : '';
      const body = [...declarations('--c-', derive_theme_colors(theme)), ...declarations('--', kit_colors[name])];
      return `${start}[data-theme="theme/${name}"] { ${body.join(' ')} }`;
    })
    .join('\n');
}
