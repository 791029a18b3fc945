import { get_language_display_name, get_language_index } from '#app/i18n/i18n_core.ts';
import { report_click } from '#app/reports/analytics.ts';
import { theme_display_name } from '#app/themes/themes.ts';
import { page_storage } from '#app/utils/page_storage.ts';
import { get_current_theme } from '#ui_kit/themes/color_theme.ts';

function chosen(key: string, names: { on: string; off: string }) {
  const stored = page_storage.get(key);
  if (stored === undefined) return '默认选择';
  return stored === 'true' ? names.on : names.off;
}

/** How the user has set the editor up. */
export function report_preferences() {
  report_click(`语言-${get_language_display_name(get_language_index())}`);
  report_click(`主题-${theme_display_name(get_current_theme())}`);
  report_click(`积木样式-${chosen('is_tavlon_block_with_notch', { on: '经典', off: '磁吸' })}`);
  report_click(`积木栏模式-${chosen('is_flyout_auto_close', { on: '收起', off: '常驻' })}`);
}
