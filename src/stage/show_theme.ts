import { app_store } from '#app/store/app_store.ts';
import { set_theme } from '#app/store/common_state.ts';
import type { ColorTheme } from '#app/themes/themes.ts';
import { Plyk } from '#plyk';
import { apply_color_theme, get_theme_colors } from '#ui_kit/themes/color_theme.ts';
import { get_stage_facade } from './facade/stage_facade.ts';

/** Gives page, workspace and stage the colours of a theme. With `no_store` the next start has the old one again. */
export function show_theme(theme: ColorTheme, no_store = false) {
  apply_color_theme(theme, no_store);
  const colors = get_theme_colors();
  Plyk.mainWorkspace?.get_grid()?.set_color(colors[9], colors[theme.light_theme_colors ? 5 : 7]);
  app_store.dispatch(set_theme(theme));
  get_stage_facade().set_cooperation_box_theme();
}
