import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { set_theme } from '#app/store/common_state.ts';
import { type ColorTheme, theme_display_name } from '#app/themes/themes.ts';
import { Plyk } from '#plyk';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { apply_color_theme, get_theme_colors } from '#ui_kit/themes/color_theme.ts';

/** Gives the whole editor the colours of a theme. */
export function choose_theme(theme: ColorTheme) {
  apply_color_theme(theme);
  const colors = get_theme_colors();
  Plyk.mainWorkspace?.get_grid()?.set_color(colors[9], colors[theme.light_theme_colors ? 5 : 7]);
  report_click(`切换主题-${theme_display_name(theme)}`);
  app_store.dispatch(set_theme(theme));
  get_stage_facade().set_cooperation_box_theme();
}
