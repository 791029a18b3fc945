import { CanvasSource, Sprite, Texture } from 'pixi.js';
import type { StageApp } from '../core/stage_app.ts';

/** What the pens of one scene have drawn. Its canvas is made when the first pen draws. */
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
  /** How many pixels the canvas has for each stage unit. */
  private density = 1;
  private is_changed = false;

  constructor(app: StageApp) {
    this.app = app;
    app.events.add_listener('stage:resize', this.remove_canvas);
  }

  /** Hands over a canvas whose origin is the middle of the view, with y down. The next frame shows what is drawn. */
  draw(paint: (context: CanvasRenderingContext2D) => void) {
    if (!this.context || this.density < this.wanted_density()) this.context = this.create_canvas();
    this.context.save();
    this.context.scale(this.density, this.density);
    this.context.translate(this.app.width / 2, this.app.height / 2);
    paint(this.context);
    this.context.restore();
    this.is_changed = true;
    this.app.repaints++;
  }

  private wanted_density() {
    return this.app.density > 1 ? 2 : 1;
  }

  /** What is on a coarser canvas comes along. */
  private create_canvas(): CanvasRenderingContext2D {
    const former = this.context?.canvas;
    this.density = this.wanted_density();
    const canvas = document.createElement('canvas');
    canvas.width = this.app.width * this.density;
    canvas.height = this.app.height * this.density;
    const context = canvas.getContext('2d');
    if (!context) throw new Error('The pen layer has no canvas to draw on.');
    if (former) context.drawImage(former, 0, 0, canvas.width, canvas.height);
    this.remove_canvas();
    this.sprite.texture = new Texture({ source: new CanvasSource({ resource: canvas, resolution: this.density }) });
    this.sprite.visible = true;
    this.sprite.onRender = this.update;
    return context;
  }

  /** Whoever looks at the stage sees the last stroke: also a program that asks for the colour under an actor. */
  private readonly update = () => {
    if (this.is_changed) this.sprite.texture.source.update();
    this.is_changed = false;
  };

  clear() {
    if (!this.context) return;
    const { width, height } = this.context.canvas;
    this.context.clearRect(0, 0, width, height);
    this.is_changed = true;
    this.app.repaints++;
  }

  /** The next stroke gets a canvas of the view's new size. */
  private readonly remove_canvas = () => {
    if (!this.context) return;
    const { texture } = this.sprite;
    this.context = undefined;
    this.sprite.onRender = null;
    this.sprite.visible = false;
    this.sprite.texture = Texture.EMPTY;
    texture.destroy(true);
  };

  destroy() {
    this.app.events.remove_listener('stage:resize', this.remove_canvas);
    this.remove_canvas();
    this.sprite.destroy();
  }
}
