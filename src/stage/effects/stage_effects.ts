import { type Container, type Filter, TilingSprite } from 'pixi.js';
import type { StageApp } from '../core/stage_app.ts';
import type { StageTarget } from '../objects/stage_target.ts';
import { type EffectName, effect_names, effects } from './effect_table.ts';

type Running = { filter: Filter; show(value: number): void; end?(): void };

/** Changes the image of an actor or background. An effect that changes nothing costs nothing. */
export class StageEffects {
  private readonly target: StageTarget;
  private readonly shown: Container;
  private readonly app: StageApp;
  private readonly values = new Map<EffectName, number>();
  /** Made when an effect is first used, and kept until the target goes. */
  private readonly running = new Map<EffectName, Running>();

  constructor(target: StageTarget, shown: Container, app: StageApp) {
    this.target = target;
    this.shown = shown;
    this.app = app;
    target.add_listener('destroy', () => this.remove_effects());
  }

  get_effect(name: EffectName): number {
    return this.values.get(name) ?? effects[name].none;
  }

  set_effect(name: EffectName, value: number) {
    const was_on = this.is_on(name);
    const limited = effects[name].limit(value, this.target.get_size());
    this.values.set(name, limited);
    this.app.repaints++;
    if (this.is_on(name)) {
      const running = this.running.get(name) ?? this.create(name);
      this.running.set(name, running);
      running.show(limited);
    }
    if (this.is_on(name) !== was_on) this.renew_filters();
  }

  private is_on(name: EffectName) {
    return this.get_effect(name) !== effects[name].none;
  }

  private create(name: EffectName): Running {
    const { shown, target, app } = this;
    return effects[name].create({
      ticker: app.ticker,
      fills_view: shown instanceof TilingSprite,
      get_size: () => target.get_size(),
      get_place: () => shown.parent?.worldTransform.apply(target.get_graph_position()) ?? { x: 0, y: 0 },
    });
  }

  private renew_filters() {
    const on = effect_names.filter((name) => this.is_on(name));
    this.shown.filters = on.flatMap((name) => this.running.get(name)?.filter ?? []);
  }

  disable_effects() {
    if (!this.values.size) return;
    this.values.clear();
    this.renew_filters();
  }

  /** Gives another target the same effects. */
  clone_to(other: StageEffects) {
    for (const [name, value] of this.values) other.set_effect(name, value);
  }

  private remove_effects() {
    this.disable_effects();
    for (const { filter, end } of this.running.values()) {
      end?.();
      filter.destroy();
    }
    this.running.clear();
  }
}
