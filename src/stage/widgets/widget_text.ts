import { CanvasTextMetrics, type Container, Matrix, Text, type TextStyleOptions } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';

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

// The browser's own spacing. To add it, the renderer would look for the letters of each text that it measures.
CanvasTextMetrics.experimentalLetterSpacing = true;

const CLOSING_MARK = /[\p{Po}\p{Pe}\p{Pf}]/u;
// No line begins with a full stop: it takes the last character of the line above along.
CanvasTextMetrics.canBreakChars = (char, next) => CLOSING_MARK.test(char) || !CLOSING_MARK.test(next);

const MAX_RESOLUTION = 8;
const place = new Matrix();

function is_hidden(object: Container) {
  for (let part: Container | null = object; part; part = part.parent) if (!part.visible) return true;
  return false;
}

/** The text is drawn again when its widget is scaled up, or shown on a denser display or in a smaller view. */
export function widget_text(text: string, font: WidgetFont) {
  const label = new Text({ text, resolution: 2, eventMode: 'none', style: text_style(font) });
  let drawn_for = 1;
  label.onRender = ({ resolution, renderTarget }) => {
    if (is_hidden(label)) return;
    // An image that a program looks at is as fine in a small view as in a large one.
    const density = renderTarget.renderingToScreen
      ? resolution
      : Math.max(resolution, renderTarget.renderTarget.resolution);
    // Letters of twice the density look sharp anywhere between two pixels. In a small view they would lose lines.
    const least = density < 1 ? 1 : 2;
    const needed = clamp(Math.ceil(label.getGlobalTransform(place).a * density - 0.1), least, MAX_RESOLUTION);
    if (needed > label.resolution || resolution !== drawn_for) label.resolution = needed;
    drawn_for = resolution;
  };
  return label;
}
