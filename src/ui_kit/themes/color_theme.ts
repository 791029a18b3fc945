import { app_store } from '#app/store/app_store.ts';
import { type ColorTheme, get_stored_theme, kit_theme_name, THEME_STORAGE_KEY } from '#app/themes/themes.ts';
import { page_storage } from '#app/utils/page_storage.ts';
import { set_zui_theme } from './kit_theme.ts';
import { replace_filters } from './recolour_filter.ts';
import { theme_class_rules } from './theme_classes.ts';
import { derive_theme_colors, type ThemeColorTable } from './theme_colors.ts';

let colors = derive_theme_colors(get_stored_theme());

export const get_current_theme = (): ColorTheme => app_store.get_state().common_state.theme;

/** Colour key to colour text of the theme last applied. */
export const get_theme_colors = (): ThemeColorTable => colors;

/**
 * Shows the page in a theme and remembers it for the next start, unless `no_store`. The store's
 * `common_state.theme` is the caller's to change.
 */
export function apply_color_theme(theme: ColorTheme, no_store = false) {
  stop_gliding_colors();
  const is_light = theme.light_theme_colors !== undefined;
  colors = derive_theme_colors(theme);
  theme_style_element().textContent = theme_class_rules(colors, is_light);
  replace_filters('tavlon_svg', {
    material_color_filter: colors[is_light ? 9 : 3],
    common_theme_filter: colors.s2 ?? colors[1],
  });
  if (!no_store) page_storage.set(THEME_STORAGE_KEY, theme.id);
  set_zui_theme(kit_theme_name(theme));
}

/** Until the next image is there. */
function stop_gliding_colors() {
  const { classList } = document.documentElement;
  classList.add('colors-at-once');
  requestAnimationFrame(() => requestAnimationFrame(() => classList.remove('colors-at-once')));
}

function theme_style_element() {
  const id = 'tavlon_color_theme_style';
  const existing = document.getElementById(id);
  if (existing) return existing;
  const style = Object.assign(document.createElement('style'), { id });
  document.head.append(style);
  return style;
}
