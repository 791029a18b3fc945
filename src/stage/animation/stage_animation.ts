import type { AnimationParams, EasingFunction, Timeline, TimelinePosition } from 'animejs';
import { SVG_NAMESPACE } from '#app/utils/svg.ts';
import type { StageActor } from '../actors/stage_actor.ts';
import type { StageDataCache } from '../textures/stage_data_cache.ts';

type Property = { get(actor: StageActor): number; set(actor: StageActor, value: number): void };

/** What can be animated. Positions have y up, rotations are counter-clockwise radians, sizes factors. */
const properties = {
  position_x: { get: (actor) => actor.get_position().x, set: (actor, x) => actor.set_position_x(x) },
  position_y: { get: (actor) => actor.get_position().y, set: (actor, y) => actor.set_position_y(y) },
  scale_x: { get: (actor) => actor.get_scale().x, set: (actor, x) => actor.set_scale(x, actor.get_scale().y) },
  scale_y: { get: (actor) => actor.get_scale().y, set: (actor, y) => actor.set_scale(actor.get_scale().x, y) },
  rotation: { get: (actor) => actor.get_rotation(), set: (actor, radians) => actor.set_rotation(radians) },
  alpha: { get: (actor) => actor.get_alpha(), set: (actor, alpha) => actor.set_alpha(alpha) },
} satisfies Record<string, Property>;

type Values = Partial<Record<keyof typeof properties, number>>;

/** Leads from values, to others, or from some to others. What is not named is what the actor has. */
type ActorTween = {
  from?: Values;
  to?: Values;
  /** Milliseconds. */
  duration: number;
  delay?: number;
  ease?: AnimationParams['ease'];
};

type Callbacks = { on_start?(): void; on_update?(): void; on_complete?(): void };

/** The number of points that stand for a drawn curve. */
const CURVE_POINTS = 100;

/** Composes longer animations of actors. They need `init` first. */
export class StageAnimation {
  private readonly data: StageDataCache;
  private library?: typeof import('animejs');

  constructor(data: StageDataCache) {
    this.data = data;
  }

  async init() {
    this.library ??= await import('animejs');
  }

  /** The ease follows a curve that is given as the path of an SVG drawing, from 0,0 to 1,1. */
  create_ease_function(curve: string): EasingFunction | undefined {
    const path = document.createElementNS(SVG_NAMESPACE, 'path');
    path.setAttribute('d', curve);
    const step = path.getTotalLength() / CURVE_POINTS;
    const points = Array.from({ length: CURVE_POINTS + 1 }, (_, i) => path.getPointAtLength(i * step));
    return this.library?.linear(...points.map(({ x, y }) => `${y} ${x * 100}%`));
  }

  /** Begins at once. */
  compose_tween(actor_id: string, tween: ActorTween, callbacks?: Callbacks) {
    return this.compose_timeline(actor_id, [{ tween }], callbacks);
  }

  /** Tweens follow one another, or begin at their own places. Nothing for an actor that does not exist. */
  compose_timeline(
    actor_id: string,
    steps: { tween: ActorTween; timeline_pos?: TimelinePosition }[],
    { on_start, on_update, on_complete }: Callbacks = {},
  ): Timeline | undefined {
    const actor = this.data.get_internal_actor(actor_id);
    if (!this.library || !actor) return undefined;
    const timeline = this.library.createTimeline({
      ...(on_start && { onBegin: on_start }),
      ...(on_update && { onUpdate: on_update }),
      ...(on_complete && { onComplete: on_complete }),
    });
    const handle = handle_of(actor);
    for (const { tween, timeline_pos } of steps) timeline.add(handle, params_of(tween), timeline_pos);
    actor.add_listener('destroy', () => timeline.cancel());
    return timeline;
  }
}

/** What the library changes instead of the actor, which speaks in methods. */
function handle_of(actor: StageActor): Values {
  const entries = Object.entries(properties).map(([name, { get, set }]): [string, PropertyDescriptor] => [
    name,
    { get: () => get(actor), set: (value: number) => set(actor, value) },
  ]);
  return Object.defineProperties({}, Object.fromEntries(entries));
}

function params_of({ from = {}, to = {}, ...settings }: ActorTween): AnimationParams {
  const names = Object.keys({ ...from, ...to }) as (keyof Values)[];
  return { ...settings, ...Object.fromEntries(names.map((name) => [name, { from: from[name], to: to[name] }])) };
}
