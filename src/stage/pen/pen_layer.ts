import { CanvasSource, Sprite, Texture } from 'pixi.js';
import type { StageApp } from '../core/stage_app.ts';

/** What the pens of one scene have drawn. Its canvas is made when the first pen asks for it. */
export class PenLayer {
  readonly sprite = new Sprite({
    texture: Texture.EMPTY,
    anchor: 0.5,
    label: 'pen',
    eventMode: 'none',
    visible: false,
  });
  private readonly app: StageApp;
  private context?: CanvasRenderingContext2D;
  private is_changed = false;

  constructor(app: StageApp) {
    this.app = app;
    app.events.add_listener('stage:resize', this.erase);
    app.ticker.add(this.update);
  }

  /** Its origin is the view's top left. */
  get_context(): CanvasRenderingContext2D {
    if (this.context) return this.context;
    const canvas = document.createElement('canvas');
    canvas.width = this.app.width;
    canvas.height = this.app.height;
    const context = canvas.getContext('2d');
    if (!context) throw new Error('The pen layer has no canvas to draw on.');
    this.context = context;
    this.sprite.texture = new Texture({ source: new CanvasSource({ resource: canvas }) });
    this.sprite.visible = true;
    return context;
  }

  /** Shows in the next frame what has been drawn. */
  should_update() {
    this.is_changed = true;
  }

  readonly update = () => {
    if (this.is_changed) this.sprite.texture.source.update();
    this.is_changed = false;
  };

  private readonly erase = () => {
    if (this.context) this.sprite.texture.destroy(true);
    this.context = undefined;
    this.sprite.texture = Texture.EMPTY;
    this.sprite.visible = false;
  };

  destroy() {
    this.app.events.remove_listener('stage:resize', this.erase);
    this.app.ticker.remove(this.update);
    this.erase();
    this.sprite.destroy();
  }
}
