import font_url from '@fontsource/lilita-one/files/lilita-one-latin-400-normal.woff2?url';
import { load_font } from '#assets/resources/font_loader.ts';

/** The display font of themed monitors. */
export const MONITOR_FONT = 'Herkules';

export const load_variable_font_by_condition = () => load_font(MONITOR_FONT, font_url);
