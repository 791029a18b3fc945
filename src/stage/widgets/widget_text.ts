import { Text, type TextStyleOptions } from 'pixi.js';

type WidgetFont = Omit<TextStyleOptions, 'fontFamily'> & { fontFamily: readonly string[] };

const FALLBACK_FONTS = [
  'Low Dots',
  'Noto Sans CJK SC',
  'Noto Sans SC',
  'Noto Sans SC Variable',
  'system-ui',
  'sans-serif',
];

export const text_style = ({ fontFamily, ...style }: WidgetFont): TextStyleOptions => ({
  ...style,
  fontFamily: [...fontFamily, ...FALLBACK_FONTS],
});

/** The text keeps its sharpness when its widget is scaled up. */
export const widget_text = (text: string, font: WidgetFont) =>
  new Text({ text, resolution: 2, eventMode: 'none', style: text_style(font) });
