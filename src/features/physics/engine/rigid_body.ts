import {
  type b2AABB,
  type b2Body,
  b2BodyType,
  type b2Contact,
  type b2Fixture,
  b2LinearStiffness,
  b2MassData,
  b2MouseJointDef,
  type b2World,
} from '@box2d/core';
import type { Point } from '#document/project_document.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import { type BodyForm, type Grip, PhysicsBodyType } from './body_form.ts';
import { collision_shapes } from './collision_shapes.ts';
import {
  DEFAULT_DENSITY,
  DEFAULT_FRICTION,
  DEFAULT_RESTITUTION,
  MOST_STEPS_PER_FRAME,
  px_to_m,
  TIME_STEP,
} from './physics_constants.ts';

export type Material = { density: number; friction: number; restitution: number };

/** Metres per second. Slower impacts do not bounce, or the gravity of one step would keep a body hopping forever. */
const RESTITUTION_THRESHOLD = 4;
const GRIP = { force_per_mass: 6000, hertz: 5, damping_ratio: 1 };

/** The hard form of a body: one engine body with the outline of the actor's costume. */
export class RigidBody implements BodyForm {
  readonly type = PhysicsBodyType.NORMAL;
  readonly body: b2Body;
  private readonly world: b2World;
  private readonly actor: StageActor;
  /** Outlives the fixtures, which every change of costume or size replaces. */
  private readonly material: Material;
  private fixtures: b2Fixture[] = [];
  private is_sensor = false;
  /** In square metres. */
  private area = 0;

  constructor(world: b2World, actor: StageActor, { density, friction, restitution }: Partial<Material>) {
    this.world = world;
    this.actor = actor;
    this.material = {
      density: density || DEFAULT_DENSITY,
      friction: friction || DEFAULT_FRICTION,
      restitution: restitution ?? DEFAULT_RESTITUTION,
    };
    this.body = world.CreateBody({ enabled: false, fixedRotation: true, userData: actor.id });
  }

  init() {
    const { placement } = this.actor;
    this.wake();
    for (const fixture of this.fixtures) this.body.DestroyFixture(fixture);
    this.body.SetTransformXY(px_to_m(placement.x), px_to_m(placement.y), placement.rotation);
    const shapes = collision_shapes(this.actor.get_shape(), placement);
    this.area = shapes.reduce((area, shape) => {
      const mass_data = new b2MassData();
      shape.ComputeMass(mass_data, 1);
      return area + mass_data.mass;
    }, 0);
    const fixture_def = { ...this.material, isSensor: this.is_sensor, restitutionThreshold: RESTITUTION_THRESHOLD };
    // A new centre of mass would change the velocity of a body that turns.
    const velocity = this.body.GetLinearVelocity().Clone();
    this.fixtures = shapes.map((shape) => this.body.CreateFixture({ ...fixture_def, shape }));
    this.body.SetLinearVelocity(velocity);
  }

  set_enabled(flag: boolean) {
    if (flag === this.body.IsEnabled()) return;
    this.body.SetEnabled(flag);
    this.body.SetAwake(true);
  }

  is_enabled() {
    return this.body.IsEnabled();
  }

  set_dynamic(flag: boolean) {
    this.body.SetType(flag ? b2BodyType.b2_dynamicBody : b2BodyType.b2_staticBody);
  }

  is_dynamic() {
    return this.body.GetType() === b2BodyType.b2_dynamicBody;
  }

  set_fixed_rotation(flag: boolean) {
    if (flag === this.body.IsFixedRotation()) return;
    this.body.SetFixedRotation(flag);
    this.body.SetAwake(true);
  }

  set_sensor(flag: boolean) {
    if (flag === this.is_sensor) return;
    this.is_sensor = flag;
    this.wake();
    for (const fixture of this.fixtures) fixture.SetSensor(flag);
  }

  get_material(): Readonly<Material> {
    return this.material;
  }

  set_material(changes: Partial<Material>) {
    const { density, friction, restitution } = Object.assign(this.material, changes);
    for (const fixture of this.fixtures) {
      fixture.SetDensity(density);
      fixture.SetFriction(friction);
      fixture.SetRestitution(restitution);
    }
    this.body.ResetMassData();
    for (const contact of this.contacts()) {
      contact.ResetFriction();
      contact.ResetRestitution();
    }
    this.body.SetAwake(true);
  }

  /** Also of a body that is held still, to which the engine gives no mass. */
  get_mass() {
    return this.material.density * this.area;
  }

  set_mass(mass: number) {
    this.set_material({ density: mass / (this.area || 1) }); // an image may be empty
  }

  get_position(): Point {
    return this.body.GetPosition();
  }

  set_position({ x, y }: Point) {
    this.wake();
    this.body.SetTransformXY(x, y, this.body.GetAngle());
  }

  get_rotation() {
    return this.body.GetAngle();
  }

  set_rotation(angle: number) {
    this.wake();
    this.body.SetAngle(angle);
  }

  get_linear_velocity(): Point {
    return this.body.GetLinearVelocity();
  }

  set_linear_velocity(velocity: Point) {
    this.body.SetLinearVelocity(velocity);
  }

  apply_force(force: Point) {
    this.body.ApplyForceToCenter(force, true);
  }

  /** After a change of who may collide with whom. */
  refilter() {
    this.wake();
    for (const fixture of this.fixtures) fixture.Refilter();
  }

  /** Whether it is no further from another body than both may have come in a frame. */
  is_beside(id: string): boolean {
    let other = this.world.GetBodyList();
    while (other && other.GetUserData() !== id) other = other.GetNext();
    if (!other) return false;
    const speed = this.body.GetLinearVelocity().Length() + other.GetLinearVelocity().Length();
    const way = speed * MOST_STEPS_PER_FRAME * TIME_STEP;
    const others = bounds_of_parts(other);
    return bounds_of_parts(this.body).some(({ lowerBound: from, upperBound: to }) =>
      others.some(
        ({ lowerBound, upperBound }) =>
          Math.max(from.x - upperBound.x, lowerBound.x - to.x, from.y - upperBound.y, lowerBound.y - to.y) <= way,
      ),
    );
  }

  grab(point: Point): Grip {
    const hand = this.world.CreateBody();
    const definition = Object.assign(new b2MouseJointDef(), { bodyA: hand, bodyB: this.body });
    definition.target.Copy(point);
    definition.maxForce = GRIP.force_per_mass * this.body.GetMass();
    b2LinearStiffness(definition, GRIP.hertz, GRIP.damping_ratio, hand, this.body);
    const joint = this.world.CreateJoint(definition);
    return { pull_to: (target) => joint.SetTarget(target), release: () => this.world.DestroyBody(hand) };
  }

  on_tick() {}

  destroy() {
    this.world.DestroyBody(this.body);
  }

  /** With everything whose bounds overlap the body's, touching or not. */
  *contacts(): Generator<b2Contact> {
    for (let edge = this.body.GetContactList(); edge; edge = edge.next) yield edge.contact;
  }

  /** With what lies on it: a sleeping body would not notice that its support has gone. */
  private wake() {
    this.body.SetAwake(true);
    for (let edge = this.body.GetContactList(); edge; edge = edge.next) edge.other.SetAwake(true);
  }
}

/** Nothing while the body is off. */
function bounds_of_parts(body: b2Body): b2AABB[] {
  const bounds: b2AABB[] = [];
  for (let part = body.GetFixtureList(); part && body.IsEnabled(); part = part.GetNext()) bounds.push(part.GetAABB(0));
  return bounds;
}
