import { report_click } from '#app/reports/analytics.ts';
import { type ColorTheme, theme_display_name } from '#app/themes/themes.ts';
import { show_theme } from '#stage/show_theme.ts';

export function choose_theme(theme: ColorTheme) {
  report_click(`切换主题-${theme_display_name(theme)}`);
  show_theme(theme);
}
