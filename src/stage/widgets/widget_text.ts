import { Matrix, Text, type TextStyleOptions } from 'pixi.js';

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

const MAX_RESOLUTION = 8;
const place = new Matrix();

/** The text is drawn again when its widget is scaled up, or shown on a denser display. */
export function widget_text(text: string, font: WidgetFont) {
  const label = new Text({ text, resolution: 2, eventMode: 'none', style: text_style(font) });
  label.onRender = ({ resolution }) => {
    const needed = Math.min(Math.ceil(label.getGlobalTransform(place).a * resolution - 0.1), MAX_RESOLUTION);
    if (needed > label.resolution) label.resolution = needed;
  };
  return label;
}
