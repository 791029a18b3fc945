import { Container, Graphics, Rectangle, Sprite } from 'pixi.js';
import { function_message } from '#runtime/functions/messages.ts';
import type { StageApp } from '#stage/core/stage_app.ts';
import { make_button } from '#stage/widgets/stage_button.ts';
import { show_icon } from '#stage/widgets/stage_icons.ts';
import { widget_text } from '#stage/widgets/widget_text.ts';
import { scrolling_text } from './scrolling_text.ts';
import type { Translation } from './translation.ts';
import { speak_translation } from './translation_speech.ts';

const MARGIN = 12;
const PADDING = 20;
const TITLE_TOP = 15;
const TITLE_PADDING = 5;
const TITLE_TO_TEXT = 10;
/** Between the two blocks and below the second, together. */
const GAP = 130;
const FIXED_HEIGHT = 2 * (MARGIN + PADDING) + GAP;
const MAX_SOURCE_LENGTH = 168;
const SPOKEN_LANGUAGES = ['zh', 'en', 'wyw'];
const fontFamily = ['PingFangSC-Regular', 'Microsoft YaHei'];

/** The card at the bottom of the stage that shows a text and its translation. */
export class TranslateDialog {
  private readonly app: StageApp;
  private card?: Container;
  private stop_speech?: () => void;

  constructor(app: StageApp) {
    this.app = app;
  }

  show({ from, to, src, dst }: Translation, on_close: () => void) {
    this.hide();
    const { app } = this;
    const width = app.width - 2 * MARGIN;
    const panel = new Graphics();
    const card = new Container({ label: 'translate_dialog', eventMode: 'static', children: [panel] });
    for (const name of ['mousedown', 'mouseup', 'touchstart', 'touchend'] as const)
      card.on(name, (event) => event.stopPropagation());
    this.card = app.root.addChild(card);

    const source = src.length > MAX_SOURCE_LENGTH ? `${src.slice(0, MAX_SOURCE_LENGTH)}…` : src;
    const title = (code: string, key: string) => `${function_message(code)}/${function_message(key)}`;
    const above = this.add_block(card, title(from, 'original_text'), source, TITLE_TOP);
    const line = above.height + PADDING + GAP / 2;
    const below = this.add_block(card, title(to, 'translation'), dst, line + PADDING);
    const height = 2 * PADDING + above.height + GAP + below.height;
    panel.roundRect(0, 2, width, height, 10).fill({ color: '#000', alpha: 0.15 });
    panel.roundRect(0, 0, width, height, 10).fill('#fff').stroke({ width: 2, color: '#D9D6CE' });
    panel.rect(0, line, width, 2).fill({ color: '#000', alpha: 0.1 });
    card.position.set(MARGIN - app.width / 2, app.height / 2 - height - MARGIN);

    const close_icon = this.add_button(card, width - PADDING - 10, PADDING + 10, 0.5, () => {
      this.hide();
      on_close();
    });
    void show_icon(close_icon, 'sound_close', 20, () => app.render());
    if (SPOKEN_LANGUAGES.includes(to)) this.add_play_button(card, below.title_end, dst, to);
  }

  hide() {
    this.silence();
    // After the press that has closed it has run its course.
    const { card } = this;
    card?.removeFromParent();
    queueMicrotask(() => card?.destroy({ children: true }));
    this.card = undefined;
  }

  private silence() {
    this.stop_speech?.();
    this.stop_speech = undefined;
  }

  /** A title on its grey label, and a text below it. */
  private add_block(card: Container, title: string, text: string, top: number) {
    const heading = widget_text(title, { fontFamily, fontSize: 20, fill: '#808080' });
    heading.position.set(PADDING, top);
    const label = new Rectangle(PADDING, top, heading.width, heading.height).pad(TITLE_PADDING);
    const ground = new Graphics().roundRect(label.x, label.y, label.width, label.height, 4).fill('#E2E2E2');
    const head_height = heading.height + TITLE_TO_TEXT;
    const wordWrapWidth = this.app.width - 2 * MARGIN - 3 * PADDING;
    const body = widget_text(text, { fontFamily, fontSize: 28, wordWrap: true, breakWords: true, wordWrapWidth });
    const { area, height } = scrolling_text(this.app, body, (this.app.height - FIXED_HEIGHT) / 2 - head_height);
    area.position.set(PADDING, top + head_height);
    card.addChild(ground, heading, area);
    return { height: head_height + height, title_end: { x: label.right, y: top + heading.height / 2 } };
  }

  private add_button(card: Container, x: number, y: number, alpha: number, on_click: () => void) {
    const icon = new Sprite({ anchor: 0.5 });
    const button = new Container({ x, y, alpha, children: [icon], hitArea: new Rectangle(-28, -28, 56, 56) });
    const on_light = (is_lit: boolean) => {
      button.alpha = is_lit ? alpha * 0.7 : alpha;
    };
    make_button(card.addChild(button), { on_click, on_light });
    return icon;
  }

  private add_play_button(card: Container, { x, y }: { x: number; y: number }, text: string, language: string) {
    const show_state = () =>
      void show_icon(icon, this.stop_speech ? 'sound_playing' : 'sound_sound', 32, () => this.app.render());
    const on_end = () => {
      this.stop_speech = undefined;
      show_state();
    };
    const icon = this.add_button(card, x + 26, y, 1, () => {
      if (this.stop_speech) this.silence();
      else this.stop_speech = speak_translation(text, language, on_end);
      show_state();
    });
    show_state();
  }
}
