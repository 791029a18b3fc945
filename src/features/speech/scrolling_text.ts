import { Container, Graphics, type Text } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';
import type { StageApp } from '#stage/core/stage_app.ts';
import { on_press } from '#stage/widgets/draggable_widget.ts';

const BAR_WIDTH = 12;
const BAR_MARGIN = 6;

/** The text in an area that is at most `max_height` high, with a scrollbar if it is higher. */
export function scrolling_text(app: StageApp, text: Text, max_height: number) {
  const area = new Container();
  area.addChild(text);
  if (text.height <= max_height) return { area, height: text.height };
  text.style.wordWrapWidth -= BAR_WIDTH;
  const width = text.style.wordWrapWidth;
  text.mask = area.addChild(new Graphics({ label: 'text_mask' }).rect(0, 0, width, max_height).fill('#000'));

  const bar = (height: number, colour: string) =>
    area.addChild(new Graphics().roundRect(width + BAR_MARGIN, 0, BAR_WIDTH, height, BAR_WIDTH / 2).fill(colour));
  const thumb_height = (max_height / text.height) * max_height;
  const [range, overflow] = [max_height - thumb_height, text.height - max_height];
  bar(max_height, '#E0E0E0');
  const thumb = Object.assign(bar(thumb_height, '#CDCDCD'), { eventMode: 'static', cursor: 'pointer' });
  on_press(thumb, (event) => {
    const grip = app.position_of(event).y - thumb.y;
    app.follow_pointer(event, ({ y }) => {
      if (thumb.destroyed) return;
      thumb.y = clamp(y - grip, 0, range);
      text.y = (-thumb.y / range) * overflow;
    });
  });
  return { area, height: max_height };
}
