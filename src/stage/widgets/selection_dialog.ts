import { Container, Graphics } from 'pixi.js';
import { clamp } from '#app/utils/numbers.ts';
import type { StageApp } from '../core/stage_app.ts';
import { EllipsisText } from './ellipsis_text.ts';
import { seen_part } from './fit_text.ts';
import { make_button } from './stage_button.ts';
import { widget_text } from './widget_text.ts';

const MARGIN = 10;
const RECT_RADIUS = 9;
const PADDING = 16;
/** Of a row, as a part of the stage's height. */
const ROW_HEIGHT = 0.0888;
const BORDER = { width: 2, color: '#D8D8D8' };

const FONT = { fontFamily: ['Microsoft YaHei'], fontSize: 22 };

/** The button of one answer. */
class Slot {
  private readonly background = new Graphics();
  private readonly lit_background = new Graphics();
  private readonly line = new EllipsisText(widget_text('', { ...FONT, fill: '#fff' }), 0);
  readonly container = new Container({ children: [this.background, this.lit_background, this.line.text] });

  constructor(on_click: () => void) {
    this.line.text.anchor.set(0.5);
    make_button(this.container, { on_click, on_light: (is_lit) => this.light(is_lit) });
  }

  private light(is_lit: boolean) {
    this.lit_background.visible = is_lit;
    this.line.text.tint = is_lit ? '#fff' : '#000';
  }

  /** The letters get smaller than their scale before the text is cut. */
  draw(text: string, width: number, height: number, letter_scale: number) {
    this.background.clear().roundRect(0, 0, width, height, RECT_RADIUS).fill('#fff').stroke(BORDER);
    this.lit_background.clear().roundRect(0, 0, width, height, RECT_RADIUS).fill('#297EFF');
    this.line.set_max_width(width - PADDING);
    this.line.set_text(text);
    this.line.text.scale.set(clamp((width - PADDING) / this.line.text.getLocalBounds().width, 1, letter_scale));
    this.line.text.position.set(width / 2, height / 2);
    this.light(false);
  }
}

/** Up to four answers to choose from. They rise from the stage's bottom edge, in two columns on a wide stage. */
export class SelectionDialog {
  private readonly app: StageApp;
  private readonly frame = new Graphics();
  private readonly header = widget_text('', { ...FONT, fill: '#000', wordWrap: true, breakWords: true });
  private readonly slots = [0, 1, 2, 3].map((index) => new Slot(() => this.choose(index)));
  private readonly container = new Container({
    label: 'selection_dialog',
    eventMode: 'static', // presses on it do not reach the actors below
    visible: false,
    children: [this.frame, this.header, ...this.slots.map((slot) => slot.container)],
  });
  private shown?: { choices: string[]; header: string; on_choose(index: number): void };
  /** How far it still has to rise. */
  private distance = 0;

  constructor(app: StageApp) {
    this.app = app;
    this.header.anchor.set(0, 0.5);
    app.root.addChild(this.container);
    app.unfelt.add(this.container);
    app.events.add_listener('stage:resize', () => this.draw());
  }

  /** An empty `header` shows none. Whoever is called back hides the dialog. */
  show(choices: string[], header: string, on_choose: (index: number) => void) {
    this.hide();
    this.shown = { choices, header, on_choose };
    this.container.visible = true;
    this.draw();
    this.distance = this.app.height / 2 - this.container.y;
    this.container.y += this.distance;
    this.app.ticker.add(this.rise);
  }

  hide() {
    this.shown = undefined;
    this.app.choices_height = 0;
    this.container.visible = false;
    this.app.ticker.remove(this.rise);
  }

  /** An answer that is still passing under the pointer was not aimed at. */
  private choose(index: number) {
    if (this.distance <= MARGIN) this.shown?.on_choose(index);
  }

  private readonly rise = () => {
    const step = Math.min(Math.ceil(this.distance / 4), this.distance);
    this.container.y -= step;
    this.distance -= step;
    if (this.distance <= 0) this.app.ticker.remove(this.rise);
  };

  /** Puts the dialog where it stands when it has risen. */
  private draw() {
    if (!this.shown) return;
    const { choices, header } = this.shown;
    const { app, frame } = this;
    const columns = app.width > app.height ? 2 : 1;
    const width = app.width - 2 * MARGIN;
    const row = ROW_HEIGHT * app.height;
    const height = Math.ceil(choices.length / columns) * row;
    app.choices_height = height + MARGIN;
    this.header.text = seen_part(header).replaceAll(/\s/g, ' ');
    // A question that fills the view is seen whole, though small.
    for (const scale of [app.letter_scale, 1]) {
      this.header.scale.set(scale);
      this.header.style.wordWrapWidth = (width - 2 * PADDING) / scale;
      if (this.header.height < app.height - app.choices_height - PADDING) break;
    }
    const top = header ? -Math.max(row, this.header.height + PADDING) : 0;
    this.distance = 0;
    this.container.position.set(MARGIN - app.width / 2, app.height / 2 - app.choices_height);

    frame
      .clear()
      .roundRect(2, top + 2, width, height - top, RECT_RADIUS)
      .fill({ color: '#000', alpha: 0.15 });
    if (header)
      frame
        .roundRect(0, top, width, 2 * RECT_RADIUS - top, 6)
        .fill('#fff')
        .stroke(BORDER);
    frame.roundRect(0, 0, width, height, RECT_RADIUS).fill('#fff').stroke(BORDER);
    this.header.position.set(PADDING, top / 2);

    for (const [index, slot] of this.slots.entries()) {
      slot.container.visible = index < choices.length;
      slot.container.position.set(((index % columns) * width) / columns, Math.floor(index / columns) * row);
      slot.draw(choices[index] ?? '', width / columns, row, app.letter_scale);
    }
  }
}
