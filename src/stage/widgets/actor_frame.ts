import { Container, Graphics } from 'pixi.js';
import type { StageActor } from '../actors/stage_actor.ts';
import { keep_out_of_images } from '../core/editing_marks.ts';

/** A container that lies over an actor's image and goes with it: its origin is the image's centre. */
export class ActorFrame {
  readonly container = keep_out_of_images(new Container({ visible: false }));
  private readonly outline = new Graphics({ eventMode: 'none' });
  private readonly draw: (outline: Graphics, width: number, height: number) => void;
  private readonly on_hide: () => void;
  private actor?: StageActor;

  /** `on_hide` is also called when the actor is removed. */
  constructor(draw: (outline: Graphics, width: number, height: number) => void, on_hide = () => {}) {
    this.draw = draw;
    this.on_hide = on_hide;
    this.container.addChild(this.outline);
  }

  get_actor() {
    return this.actor;
  }

  follow(actor: StageActor) {
    if (this.actor === actor) return;
    this.hide();
    this.actor = actor;
    actor.add_listener('change', this.update);
    actor.add_listener('destroy', this.hide);
    this.update();
  }

  readonly hide = () => {
    this.actor?.remove_listener('change', this.update);
    this.actor?.remove_listener('destroy', this.hide);
    this.actor = undefined;
    this.container.visible = false;
    this.on_hide();
  };

  readonly update = () => {
    if (!this.actor) return;
    const { x, y } = this.actor.get_graph_center();
    this.container.position.set(x, y);
    this.container.rotation = this.actor.placement.rotation;
    this.container.visible = this.actor.get_visible();
    this.draw(this.outline.clear(), this.actor.get_width(), this.actor.get_height());
  };

  destroy() {
    this.hide();
    this.container.destroy({ children: true, context: true });
  }
}
