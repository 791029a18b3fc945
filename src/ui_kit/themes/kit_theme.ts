import { kit_colors, type ZuiThemeName } from '#app/themes/kit_colors.ts';
import { hex_digits } from '#app/utils/texts.ts';
import { replace_filters } from './recolour_filter.ts';

const ZUI_THEME_PREFIX = 'theme/';

/** Makes a theme the component kit's. Only the application of a colour theme calls it, so the two never differ. */
export function set_zui_theme(name: ZuiThemeName) {
  document.body.dataset.theme = ZUI_THEME_PREFIX + name;
  if (!document.getElementById('zui_filter_svg'))
    document.body.insertAdjacentHTML(
      'afterbegin',
      '<svg id="zui_filter_svg" width="0" height="0" style="display: block"><defs></defs></svg>',
    );
  const color = get_zui_color(name, name === 'yellow' ? 'theme-color-ys2' : 'theme-color-1', '16');
  replace_filters('zui_filter_svg', { zui_common_theme_filter: `#${color}` });
}

export function get_zui_theme(): ZuiThemeName {
  return (document.body.dataset.theme?.replace(ZUI_THEME_PREFIX, '') ?? 'orange') as ZuiThemeName;
}

/** A token's value: "255,120,41" or, in format "16", "ff7829". Empty for a theme or token that there is none of. */
export function get_zui_color(theme: ZuiThemeName, token: string, format: 'rgb' | '16' = 'rgb'): string {
  const color = kit_colors[theme]?.[token] ?? '';
  if (format === 'rgb' || !color) return color;
  return hex_digits(color.split(',').map(Number));
}
