import { ErrorMsg } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';
import { ActorFrame } from './actor_frame.ts';

/** The outline around the actor under the pointer, while the project is edited. */
export class BorderBox {
  private readonly app: StageApp;
  private readonly data: StageDataCache;
  private readonly frame = new ActorFrame((outline, width, height) =>
    outline
      .rect(-width / 2, -height / 2, width, height)
      .stroke({ width: 3, color: '#212326', alpha: 0.3 }) // seen on a white background
      .rect(-width / 2, -height / 2, width, height)
      .stroke({ width: 1.5, color: '#fff' }),
  );

  constructor(app: StageApp, data: StageDataCache) {
    this.app = app;
    this.data = data;
    this.frame.container.eventMode = 'none';
    app.root.addChild(this.frame.container);
  }

  set_target_actor(id: string): ErrorMsg | undefined {
    const actor = this.data.get_internal_actor(id);
    if (!actor) return new ErrorMsg(`Cannot find actor ${id}`);
    this.frame.follow(actor);
    this.app.render();
    return undefined;
  }

  get_target_actor() {
    return this.frame.get_actor()?.id;
  }

  hide() {
    this.frame.hide();
    this.app.render();
  }
}
