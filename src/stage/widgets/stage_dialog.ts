import { CanvasTextMetrics, Container, Graphics, Sprite, Texture } from 'pixi.js';
import { StageActor } from '../actors/stage_actor.ts';
import { ErrorMsg } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';
import { show_icon } from './stage_icons.ts';
import { TextPrinter } from './text_printer.ts';
import { widget_text } from './widget_text.ts';

const HEIGHT = 180;
const MARGIN = 12;
const PREVIEW_SIZE = 100;
/** Two lines of larger letters would not stay in the panel. */
const MAX_LETTER_SCALE = 1.5;
const FONT = { fontFamily: ['Microsoft YaHei'], fontSize: 21 };

/** The panel at the bottom of the stage that prints a text page by page. */
export class StageDialog {
  private readonly app: StageApp;
  private readonly data: StageDataCache;
  private readonly printer: TextPrinter;
  private readonly panel = new Graphics();
  private readonly preview = new Sprite();
  private readonly target_name = widget_text('', { ...FONT, fill: '#498AD9' });
  private readonly content = widget_text('', { ...FONT, fontSize: 22, fill: '#333333' });
  private readonly next_text = widget_text('点击继续', { ...FONT, fill: '#AEAEAE' });
  private readonly next_icon = new Sprite();
  private readonly container = new Container({
    label: 'stage_dialog',
    eventMode: 'static',
    cursor: 'pointer',
    visible: false,
    children: [this.panel, this.preview, this.target_name, this.content, this.next_text, this.next_icon],
  });
  private is_printing = false;
  private on_complete?: () => void;

  constructor(app: StageApp, data: StageDataCache) {
    this.app = app;
    this.data = data;
    this.printer = new TextPrinter(app.ticker);
    app.root.addChild(this.container);
    app.unfelt.add(this.container);
    this.container.on('pointertap', () => this.turn_page());
    app.events.add_listener('stage:resize', () => {
      if (this.container.visible) this.layout();
    });
  }

  private get letter_scale() {
    return Math.min(this.app.letter_scale, MAX_LETTER_SCALE);
  }

  private layout() {
    const width = this.app.width - 2 * MARGIN;
    this.panel.clear().roundRect(0, 0, width, HEIGHT, 4).fill('#fff').stroke({ width: 2, color: '#D9D6CE' });
    this.container.position.set(MARGIN - this.app.width / 2, this.app.height / 2 - HEIGHT - MARGIN);
    this.content.scale.set(this.letter_scale);
    this.next_icon.position.set(width - 30, 150);
    this.next_text.position.set(this.next_icon.x - 7 - this.next_text.width, this.next_icon.y - 5);
  }

  /** How wide a line of the text may be, beside an actor's image or without one. */
  get_max_content_width(kind: 'actor' | 'scene') {
    return Math.floor(this.app.width - (kind === 'actor' ? 176 : 86));
  }

  /** How wide a text is in one line. */
  measure(text: string) {
    return CanvasTextMetrics.measureText(text, this.content.style).width * this.letter_scale;
  }

  /**
   * Prints one page. All pages of a text can be handed over at once: each waits for the click on the one before, and
   * `on_complete` runs after the click on the last.
   */
  show_stage_dialog(
    target_id: string,
    name: string,
    text: string,
    has_more: boolean,
    on_complete?: () => void,
  ): ErrorMsg | undefined {
    const target = this.data.get_target(target_id);
    if (!target) return new ErrorMsg(`Cannot find target ${target_id}`);
    if (!this.container.visible) void show_icon(this.next_icon, 'new_next_icon', 16, () => this.app.render());
    this.container.visible = true;
    this.layout();
    this.printer.add_task({
      content: text,
      print: (printed) => {
        this.content.text = printed;
      },
      on_start: () => {
        this.is_printing = true;
        this.on_complete = undefined;
        this.show_speaker(target instanceof StageActor ? target.sprite.texture : undefined, name);
      },
      on_complete: () => {
        this.is_printing = false;
        this.on_complete = has_more ? undefined : on_complete;
      },
    });
    return undefined;
  }

  /** The whole image of an actor fits beside the text; a scene has none. */
  private show_speaker(image: Texture | undefined, name: string) {
    this.preview.texture = image ?? Texture.EMPTY;
    this.preview.visible = image !== undefined;
    if (image) {
      const factor = PREVIEW_SIZE / Math.max(image.width, image.height);
      this.preview.scale.set(factor);
      this.preview.position.set(20 + (PREVIEW_SIZE - image.width * factor) / 2, (HEIGHT - image.height * factor) / 2);
    }
    this.target_name.text = name;
    this.target_name.position.set(image ? 132 : 42, 20);
    this.content.position.set(this.target_name.x, 26 + this.target_name.height);
  }

  /** The first click shows the whole page, the next one goes on. */
  private turn_page() {
    if (this.is_printing) {
      this.printer.finish();
      return;
    }
    const { on_complete } = this;
    this.on_complete = undefined;
    this.content.text = '';
    this.printer.release();
    on_complete?.();
  }

  set_next_text(text: string) {
    this.next_text.text = text;
  }

  hide() {
    this.container.visible = false;
    this.is_printing = false;
    this.on_complete = undefined;
    this.target_name.text = '';
    this.content.text = '';
    this.printer.clear();
  }
}
