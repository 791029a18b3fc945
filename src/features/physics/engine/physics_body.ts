import type { Point } from '#document/project_document.ts';
import { EdgeFlag, has_edge } from '#stage/actors/edges.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import { RotationType } from '#stage/objects/pose.ts';
import type { TargetBody } from '#stage/objects/target_body.ts';
import { ActorSync } from './actor_sync.ts';
import type { BodyForm, Grip } from './body_form.ts';
import { ElasticBody } from './elastic_body.ts';
import { flip_y, TIME_STEP } from './physics_constants.ts';
import { type Material, RigidBody } from './rigid_body.ts';
import type { SceneWorld } from './scene_world.ts';
import { wall_id } from './walls.ts';

export type PhysicsBodyOptions = Partial<Material> & {
  actor_id: string;
  /** Takes part in collisions. */
  collidable: boolean;
  /** Moves under gravity and forces. */
  forceable: boolean;
  /** Stiffness of the soft form, from 0 to 5. */
  strength: number;
};

type TimedForce = { force: Point; steps: number; on_complete(): void };

/** The force for a move by one pixel, for each unit of mass. */
const MOVE_FORCE = 50;

/** The body of one actor, hard or soft. Velocities and forces are in the engine's units, but with y up. */
export class PhysicsBody implements TargetBody {
  private readonly scene_world: SceneWorld;
  private readonly actor: StageActor;
  private readonly sync: ActorSync;
  /** Stays while the body is soft, switched off: it knows the material and the mass. */
  private readonly rigid: RigidBody;
  private elastic?: ElasticBody;
  private collidable: boolean;
  private forceable: boolean;
  private strength: number;
  private has_fixed_rotation = true;
  private timed_forces: TimedForce[] = [];
  private grip?: Grip;
  /** A script has moved it since the last step, so its contacts are out of date. */
  private is_displaced = false;

  constructor(scene_world: SceneWorld, actor: StageActor, options: PhysicsBodyOptions) {
    this.scene_world = scene_world;
    this.actor = actor;
    this.collidable = options.collidable;
    this.forceable = options.forceable;
    this.strength = options.strength;
    this.sync = new ActorSync(actor);
    this.rigid = new RigidBody(scene_world.world, actor, options);
    this.rigid.init();
    this.apply_switches();
    actor.body = this;
    actor.add_listener('destroy', this.destroy);
  }

  get_current_physics_body(): BodyForm {
    return this.elastic ?? this.rigid;
  }

  // Switches

  set_collidable(flag: boolean) {
    this.collidable = flag;
    this.apply_switches();
  }

  set_forceable(flag: boolean) {
    this.forceable = flag;
    this.apply_switches();
  }

  private apply_switches() {
    this.rigid.set_sensor(!this.collidable);
    this.rigid.set_dynamic(this.forceable);
    this.get_current_physics_body().set_enabled(this.collidable || this.forceable);
  }

  /** Whether the simulation moves it. */
  is_dynamic() {
    const form = this.get_current_physics_body();
    return form.is_enabled() && form.is_dynamic();
  }

  set_fixed_rotation(flag: boolean) {
    this.has_fixed_rotation = flag;
  }

  is_elastic() {
    return this.elastic !== undefined;
  }

  /** A soft body always falls and collides; hard again, it is switched as it was. */
  set_elastic(flag: boolean) {
    if (flag === this.is_elastic()) return;
    const velocity = this.get_linear_velocity();
    this.release_grip();
    this.elastic?.destroy();
    const { particle_system } = this.scene_world;
    const get_friction = () => this.get_material().friction;
    this.elastic = flag ? new ElasticBody(particle_system, this.actor, this.strength, get_friction) : undefined;
    this.get_current_physics_body().init();
    if (flag) this.rigid.set_enabled(false);
    else this.apply_switches();
    this.set_linear_velocity(velocity);
  }

  /** With other actors or with walls, by their ids. */
  set_collision_with(ids: string[], is_allowed: boolean) {
    const changes = ids.map((id) => this.scene_world.collisions.set_allowed(this.actor.id, id, is_allowed));
    if (changes.includes(true)) this.rigid.refilter();
  }

  set_collision_with_edges(edges: number[], is_allowed: boolean) {
    this.set_collision_with(edges.map(wall_id), is_allowed);
  }

  // Properties

  get_material() {
    return this.rigid.get_material();
  }

  set_material(changes: Partial<Material>) {
    this.rigid.set_material(changes);
  }

  get_mass() {
    return this.rigid.get_mass();
  }

  set_mass(mass: number) {
    this.rigid.set_mass(mass);
  }

  get_strength() {
    return this.strength;
  }

  set_strength(strength: number) {
    this.strength = strength;
    this.elastic?.set_strength(strength);
  }

  // Motion

  get_linear_velocity(): Point {
    return flip_y(this.get_current_physics_body().get_linear_velocity());
  }

  set_linear_velocity(velocity: Point) {
    this.get_current_physics_body().set_linear_velocity(flip_y(velocity));
  }

  /** Acts at the centre of mass, for one step. */
  apply_force(force: Point) {
    this.get_current_physics_body().apply_force(flip_y(force));
  }

  /** `time` is in seconds. */
  apply_force_in_time(force: Point, time: number, on_complete: () => void) {
    this.timed_forces.push({ force, steps: Math.round(time / TIME_STEP), on_complete });
  }

  // What the basic blocks ask

  take_move({ x, y }: Point) {
    if (!this.is_dynamic()) return false;
    this.follow_actor();
    const force_per_pixel = this.get_mass() * MOVE_FORCE;
    this.apply_force({ x: x * force_per_pixel, y: y * force_per_pixel });
    return true;
  }

  touches_actor(id: string) {
    const other = this.scene_world.get_body(id);
    return !!other && this.touches(id, other.is_displaced);
  }

  touches_edge(edges?: number) {
    return Object.values(EdgeFlag).some((edge) => has_edge(edge, edges) && this.touches(wall_id(edge)));
  }

  /** A script may have moved one of them since the last step: a hero who walks stays on the floor. */
  private touches(id: string, is_other_displaced = false) {
    this.follow_actor();
    if (!this.scene_world.collisions.are_touching(this.actor.id, id)) return false;
    return !(this.is_displaced || is_other_displaced) || this.rigid.is_beside(id);
  }

  is_driven() {
    this.follow_actor();
    return !this.is_displaced && this.is_dynamic();
  }

  takes_effects() {
    return !this.is_elastic();
  }

  clone_to(actor_id: string) {
    const { strength } = this;
    this.scene_world.create_body({ actor_id, collidable: false, forceable: false, strength, ...this.get_material() });
  }

  // Steps

  /** Takes over what scripts have done to the actor. While the pointer pulls the body, the body says where it is. */
  follow_actor() {
    if (this.sync.pull(this.get_current_physics_body(), !this.grip)) this.is_displaced = true;
  }

  before_step() {
    this.follow_pointer();
    this.follow_actor();
    // An image that never turns keeps an outline that never does.
    this.rigid.set_fixed_rotation(this.has_fixed_rotation || this.actor.get_rotation_type() !== RotationType.ALL);
    for (const { force } of this.timed_forces) this.apply_force(force);
  }

  after_step() {
    this.is_displaced = false;
    const form = this.get_current_physics_body();
    form.on_tick();
    if (this.is_dynamic()) this.sync.push(form);
    if (this.timed_forces.length === 0) return;
    const ended = this.timed_forces.filter((timed) => --timed.steps <= 0);
    this.timed_forces = this.timed_forces.filter(({ steps }) => steps > 0);
    for (const { on_complete } of ended) on_complete();
  }

  private follow_pointer() {
    const pointer = this.actor.is_dragging() && this.is_dynamic() && this.scene_world.get_pointer();
    if (!pointer) return this.release_grip();
    if (!this.grip) {
      this.follow_actor();
      this.grip = this.get_current_physics_body().grab(pointer);
    }
    this.grip.pull_to(pointer);
  }

  private release_grip() {
    this.grip?.release();
    this.grip = undefined;
  }

  readonly destroy = () => {
    this.release_grip();
    this.elastic?.destroy();
    this.rigid.destroy();
    this.actor.body = undefined;
    this.actor.remove_listener('destroy', this.destroy);
    this.scene_world.forget_body(this.actor.id);
  };
}
