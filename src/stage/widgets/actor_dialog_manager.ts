import { ErrorMsg } from '../core/result.ts';
import type { StageApp } from '../core/stage_app.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';
import { ActorBubble, type ActorDialogKind } from './actor_bubble.ts';

/** The bubbles of the actors, at most one for each. */
export class ActorDialogManager {
  private readonly app: StageApp;
  private readonly data: StageDataCache;
  private readonly bubbles = new Map<string, { bubble: ActorBubble; forget: () => void }>();

  constructor(app: StageApp, data: StageDataCache) {
    this.app = app;
    this.data = data;
  }

  load_actor_dialog(
    actor_id: string,
    text: string,
    kind: ActorDialogKind,
    on_unseen?: () => void,
  ): ErrorMsg | undefined {
    const actor = this.data.get_internal_actor(actor_id);
    if (!actor) return new ErrorMsg(`Actor ${actor_id} has not been found`);
    const known = this.bubbles.get(actor_id);
    const bubble = known?.bubble ?? new ActorBubble(actor, this.app);
    if (!known) {
      const destroy = () => void this.destroy_actor_dialog(actor_id);
      actor.add_listener('destroy', destroy);
      this.bubbles.set(actor_id, { bubble, forget: () => actor.remove_listener('destroy', destroy) });
    }
    bubble.update(text, kind, on_unseen);
    return undefined;
  }

  destroy_actor_dialog(actor_id: string): ErrorMsg | undefined {
    const known = this.bubbles.get(actor_id);
    if (!known) return new ErrorMsg(`Actor dialog ${actor_id} has not been found`);
    this.bubbles.delete(actor_id);
    known.forget();
    known.bubble.destroy();
    return undefined;
  }

  destroy_all_actor_dialogs() {
    for (const actor_id of [...this.bubbles.keys()]) this.destroy_actor_dialog(actor_id);
  }
}
