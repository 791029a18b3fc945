import { Container, Graphics, Sprite, type Ticker } from 'pixi.js';
import type { StageApp } from '../core/stage_app.ts';
import { show_icon } from './stage_icons.ts';
import { widget_text } from './widget_text.ts';

const HEIGHT = 80;
/** Radians in a frame. */
const TURN = 0.1;

/** The strip at the top of the stage that says that a program waits for an answer from outside. */
export class FennLoadingBanner {
  private readonly app: StageApp;
  private readonly strip = new Graphics();
  private readonly icon = new Sprite({ anchor: 0.5, position: { x: 60, y: HEIGHT / 2 } });
  private readonly text = widget_text('', { fontFamily: ['Microsoft YaHei'], fontSize: 24, fill: '#fff' });
  private readonly container = new Container({
    label: 'fenn_banner',
    eventMode: 'static', // presses on it do not reach the stage below
    visible: false,
    children: [this.strip, this.icon, this.text],
  });

  constructor(app: StageApp) {
    this.app = app;
    app.root.addChild(this.container);
  }

  show(text?: string) {
    if (text !== undefined) this.text.text = text;
    const { width, height } = this.app;
    this.strip.clear().rect(0, 0, width, HEIGHT).fill({ color: '#000', alpha: 0.8 });
    this.container.position.set(-width / 2, -height / 2);
    this.text.position.set(100, (HEIGHT - this.text.height) / 2);
    if (!this.container.visible) {
      void show_icon(this.icon, 'fenn_banner_loading', 32, () => this.app.render());
      this.app.ticker.add(this.turn);
    }
    this.container.visible = true;
  }

  private readonly turn = ({ deltaTime }: Ticker) => {
    this.icon.rotation -= TURN * deltaTime;
  };

  hide() {
    this.text.text = '';
    this.container.visible = false;
    this.app.ticker.remove(this.turn);
  }
}
