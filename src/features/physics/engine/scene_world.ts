import { type b2Body, b2World } from '@box2d/core';
import type { b2ParticleSystem } from '@box2d/particles';
import type { Ticker } from 'pixi.js';
import type { Point } from '#document/project_document.ts';
import type { StageCore } from '#stage/core/stage_core.ts';
import { Collisions } from './collisions.ts';
import { forget_moves_of_removed_shapes } from './moved_shapes.ts';
import { create_particle_system } from './particle_system.ts';
import { PhysicsBody, type PhysicsBodyOptions } from './physics_body.ts';
import { flip_y, MOST_STEPS_PER_FRAME, px_to_m, STEP_CONFIG, TIME_STEP } from './physics_constants.ts';
import { create_wall } from './walls.ts';

/** The share of a step that must have passed. Below 1, so that frames of about one step's length get exactly one. */
const STEP_DUE = 0.75;

/** The physics of one scene. It steps with the stage's frames until it is destroyed. */
export class SceneWorld {
  readonly world = b2World.Create({ x: 0, y: 0 });
  readonly collisions = new Collisions();
  readonly particle_system: b2ParticleSystem;
  private readonly stage: StageCore;
  private readonly get_mouse_data: () => Point;
  private readonly body_list = new Map<string, PhysicsBody>();
  private readonly walls = new Map<number, b2Body>();
  /** The time that the simulation lags behind the frames, in steps. */
  private lag = 0;

  constructor(stage: StageCore, get_mouse_data: () => Point) {
    this.stage = stage;
    this.get_mouse_data = get_mouse_data;
    forget_moves_of_removed_shapes(this.world);
    this.world.SetContactFilter(this.collisions);
    this.particle_system = create_particle_system(this.world);
    stage.add_rendering_update_listener(this.on_frame);
  }

  /** Up to date with what scripts have done to the actor. */
  get_body(actor_id: string): PhysicsBody | undefined {
    const body = this.body_list.get(actor_id);
    body?.follow_actor();
    return body;
  }

  create_body(options: PhysicsBodyOptions): PhysicsBody | undefined {
    const actor = this.stage.data.get_internal_actor(options.actor_id);
    if (!actor) return undefined;
    const body = new PhysicsBody(this, actor, options);
    this.body_list.set(actor.id, body);
    return body;
  }

  /** A body tells that it has gone. */
  forget_body(actor_id: string) {
    this.body_list.delete(actor_id);
    this.collisions.forget(actor_id);
  }

  /** In metres per second squared, y up. */
  set_gravity(gravity: Point) {
    const { x, y } = flip_y(gravity);
    if (x === this.world.GetGravity().x && y === this.world.GetGravity().y) return;
    this.world.SetGravity({ x, y });
    for (let body = this.world.GetBodyList(); body; body = body.GetNext()) body.SetAwake(true);
  }

  /** Puts walls on those sides of the view (members of `EdgeFlag`), and on no others. */
  set_edges(edges: number[]) {
    for (const [edge, wall] of this.walls) {
      if (edges.includes(edge)) continue;
      this.world.DestroyBody(wall);
      this.walls.delete(edge);
    }
    for (const edge of edges) {
      if (!this.walls.has(edge)) this.walls.set(edge, create_wall(this.world, edge, this.stage.app));
    }
  }

  /** In the engine's units; nothing before the pointer has been on the stage. */
  get_pointer(): Point | undefined {
    const { x, y } = flip_y(this.get_mouse_data());
    return Number.isNaN(x + y) ? undefined : { x: px_to_m(x), y: px_to_m(y) };
  }

  private readonly on_frame = ({ deltaMS }: Ticker) => {
    this.lag = Math.min(this.lag + deltaMS / 1000 / TIME_STEP, MOST_STEPS_PER_FRAME);
    if (this.lag >= STEP_DUE) this.collisions.forget_contacts();
    for (; this.lag >= STEP_DUE; this.lag--) this.step();
  };

  private step() {
    for (const body of this.body_list.values()) body.before_step();
    this.world.Step(TIME_STEP, STEP_CONFIG);
    this.collisions.read_contacts(this.world, this.particle_system);
    for (const body of this.body_list.values()) body.after_step();
  }

  destroy() {
    this.stage.remove_rendering_update_listener(this.on_frame);
    for (const body of this.body_list.values()) body.destroy();
  }
}
