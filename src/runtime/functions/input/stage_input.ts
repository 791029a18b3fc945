import type { StageCore } from '#stage/core/stage_core.ts';
import type { SwipeDirection } from '#stage/core/stage_events.ts';
import type { RuntimeAction, Vorn } from '#vorn';
import { listen_to_keys } from './keys.ts';

type Press = 'mouse_down' | 'mouse_up' | '';

/** How presses on scenes, actors and the stage end in their states. The empty one is a press that was let go of outside. */
const presses: Record<string, Press> = {
  mousedown: 'mouse_down',
  touchstart: 'mouse_down',
  mouseup: 'mouse_up',
  touchend: 'mouse_up',
  mouseupoutside: '',
  touchendoutside: '',
};

/** Tells a running program of presses, swipes and keys. Clicks hold for the frame after them. */
export class StageInput {
  private readonly vorn: Vorn;
  private readonly clicked_targets = new Set<string>();
  private is_clicked = false;
  /** The actor or scene that is being pressed. */
  private pressed: string | undefined;

  constructor({ events, scenes }: Pick<StageCore, 'events' | 'scenes'>, vorn: Vorn) {
    this.vorn = vorn;
    const { runtime_manager } = vorn.get_event_bus();
    runtime_manager.start.immediate.sub(() => {
      this.pressed = undefined;
      this.forget_clicks();
    });
    runtime_manager.after_update.immediate.sub(() => this.forget_clicks());

    for (const kind of ['scene', 'actor'] as const) {
      events.add_listener(`${kind}:click`, ({ target_id }) => {
        if (this.is_running()) this.clicked_targets.add(target_id);
      });
      for (const [name, press] of Object.entries(presses)) {
        events.add_listener(`${kind}:${name}` as 'actor:mousedown', ({ target_id }) => {
          this.pressed = press === 'mouse_down' ? target_id : undefined;
          this.send_tap(target_id, press);
        });
      }
    }
    events.add_listener('stage:click', () => {
      this.is_clicked = this.is_running();
    });
    for (const [name, value] of Object.entries(presses)) {
      events.add_listener(`stage:${name}` as 'stage:mousedown', () => this.send({ id: 'global_tap', value }));
    }
    events.add_listener('stage:swipe', ({ data }) => {
      const scene_id = scenes.get_current_scene();
      if (scene_id !== undefined) this.swipe(data.direction, scene_id);
    });
    listen_to_keys((key, value) => {
      if (scenes.get_current_scene() === undefined) return;
      for (const sub_type of [key, 'any']) this.send({ id: 'on_keydown', value, sub_type });
    });
  }

  private is_running() {
    return this.vorn.get_runtime_data().is_running();
  }

  private send(action: Omit<RuntimeAction, 'namespace'>) {
    if (this.is_running()) this.vorn.get_runtime_manager().send_action({ ...action, namespace: '' });
  }

  private send_tap(target_id: string, value: Press) {
    this.send({ id: 'sprite_on_tap', value, sub_type: target_id, entity_id: target_id });
  }

  private swipe(value: SwipeDirection, scene_id: string) {
    this.send({ id: 'on_swipe', value, parameters: { scene_id } });
  }

  private forget_clicks() {
    this.clicked_targets.clear();
    this.is_clicked = false;
  }

  is_target_clicked(id: string) {
    return this.clicked_targets.has(id);
  }

  is_stage_clicked() {
    return this.is_clicked;
  }

  /** The target is out of reach; whoever still presses it does so no more. */
  release_target(target_id: string) {
    this.send_tap(target_id, '');
  }

  /** Another scene shows: a press on the one before is over. */
  release_pressed() {
    if (this.pressed !== undefined) this.release_target(this.pressed);
    this.pressed = undefined;
  }
}
