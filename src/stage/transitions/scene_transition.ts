import type { StageApp } from '../core/stage_app.ts';
import type { StageScene } from '../scenes/stage_scene.ts';
import { TransitionTimeline } from './transition_timeline.ts';
import { transitions } from './transitions.ts';

/** Leads the eye from one scene to the next. */
export class SceneTransition {
  private readonly app: StageApp;
  private readonly timeline: TransitionTimeline;
  /** What is on the way, until it has arrived. */
  private scenes: StageScene[] = [];
  private clean_up: (() => void)[] = [];

  constructor(app: StageApp) {
    this.app = app;
    this.timeline = new TransitionTimeline(app.ticker);
  }

  /** Whoever waited for a passage that is still under way waits in vain. */
  set_transition(type: string, outgoing: StageScene, incoming: StageScene, on_complete: () => void) {
    this.cancel();
    const play = transitions[type];
    if (!play) {
      on_complete();
      return;
    }
    this.scenes = [outgoing, incoming];
    const { app, timeline } = this;
    // The new scene comes in above the old one.
    app.scene_container.addChild(incoming.container);
    for (const { container } of this.scenes) container.visible = true;
    play({
      app,
      timeline,
      outgoing: outgoing.container,
      incoming: incoming.container,
      at_end: (clean_up) => this.clean_up.push(clean_up),
    });
    timeline.set_complete_handler(() => {
      this.cancel();
      on_complete();
    });
  }

  /** Ends the passage at once: its scenes stand where they belong, and the new one shows. */
  cancel() {
    this.timeline.clear();
    for (const { container } of this.scenes) {
      container.position.set(0, 0);
      container.alpha = 1;
      container.visible = container === this.scenes.at(-1)?.container;
    }
    this.scenes = [];
    for (const clean_up of this.clean_up.splice(0)) clean_up();
  }

  /** A scene that goes away takes the passage with it. */
  forget(scene: StageScene) {
    if (this.scenes.includes(scene)) this.cancel();
  }
}
