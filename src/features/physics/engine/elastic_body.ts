import { b2Vec2 } from '@box2d/core';
import { b2ParticleFlag, type b2ParticleGroup, b2ParticleGroupFlag, type b2ParticleSystem } from '@box2d/particles';
import type { Point } from '#document/project_document.ts';
import { turn_around } from '#stage/actors/placement.ts';
import type { StageActor } from '#stage/actors/stage_actor.ts';
import { type BodyForm, type Grip, PhysicsBodyType } from './body_form.ts';
import { generate_position_data } from './particle_layout.ts';
import { PARTICLE_RADIUS, px_to_m, TIME_STEP } from './physics_constants.ts';
import { SoftBodyMesh } from './soft_body_mesh.ts';

const ORIGIN: Point = { x: 0, y: 0 };
/** Added to the strength: at none the particles would flow apart like water. */
const LEAST_STRENGTH = 0.1;
/** Per second squared: how hard every particle is drawn to its place in the whole. It keeps loose parts attached. */
const SHAPE_PULL = 60;
/** Pixels. The engine's search for neighbours grows with the area; beyond this, the pull alone holds a body. */
const LARGEST_ELASTIC_SIZE = 1500;
/** The share of its wobble and spin that a body loses in a step. */
const DAMPING = 0.06;
/** The share of the way to the pointer that a held body covers in a step, and how much of that its far parts feel. */
const GRIP = { share: 0.3, far_weight: 0.1, reach: px_to_m(3 * PARTICLE_RADIUS) };

/** The parts of a body that is on. `rest` holds the particles' places from the centre of mass, not turned. */
type Jelly = { group: b2ParticleGroup; mesh: SoftBodyMesh; rest: Point[]; pivot: Point };

/** The soft form of a body: a group of elastic particles that fills the costume, and the image warped to them. */
export class ElasticBody implements BodyForm {
  readonly type = PhysicsBodyType.ELASTIC;
  private readonly system: b2ParticleSystem;
  private readonly actor: StageActor;
  private readonly get_friction: () => number;
  private strength: number;
  private jelly?: Jelly;
  /** The centre of mass and the turn that best fit the particles. */
  private centre: Point = ORIGIN;
  private angle = 0;

  constructor(system: b2ParticleSystem, actor: StageActor, strength: number, get_friction: () => number) {
    this.system = system;
    this.get_friction = get_friction;
    this.actor = actor;
    this.strength = strength;
  }

  init() {
    const velocity = this.get_linear_velocity();
    this.destroy();
    const { placement } = this.actor;
    const layout = generate_position_data(this.actor.get_shape(), placement);
    const points = layout.map(({ x, y }) => ({ x: px_to_m(x), y: px_to_m(y) }));
    const is_huge = Math.max(this.actor.get_width(), this.actor.get_height()) > LARGEST_ELASTIC_SIZE;
    const group = this.system.CreateParticleGroup({
      // The flags for contact listeners throw in this engine; `Collisions` reads the contacts instead.
      flags:
        (is_huge ? b2ParticleFlag.b2_waterParticle : b2ParticleFlag.b2_elasticParticle) |
        b2ParticleFlag.b2_particleContactFilterParticle |
        b2ParticleFlag.b2_fixtureContactFilterParticle,
      groupFlags: b2ParticleGroupFlag.b2_solidParticleGroup,
      positionData: points,
      position: { x: px_to_m(placement.x), y: px_to_m(placement.y) },
      angle: placement.rotation,
      linearVelocity: velocity,
      strength: this.strength + LEAST_STRENGTH,
      userData: this.actor.id,
    });
    const middle = mean(points);
    const rest = points.map(({ x, y }) => ({ x: x - middle.x, y: y - middle.y }));
    this.jelly = { group, rest, pivot: { x: -middle.x, y: -middle.y }, mesh: new SoftBodyMesh(this.actor, layout) };
    this.follow_particles();
  }

  set_enabled(flag: boolean) {
    if (!flag) this.destroy();
    else if (!this.jelly) this.init();
  }

  is_enabled() {
    return this.jelly !== undefined;
  }

  is_dynamic() {
    return true;
  }

  set_strength(strength: number) {
    this.strength = strength;
    for (const triad of this.system.GetTriads().slice(0, this.system.GetTriadCount())) {
      if (this.jelly?.group.ContainsParticle(triad.indexA)) triad.strength = strength + LEAST_STRENGTH;
    }
  }

  get_position(): Point {
    const { x, y } = turn_around(this.jelly?.pivot ?? ORIGIN, ORIGIN, this.angle);
    return { x: this.centre.x + x, y: this.centre.y + y };
  }

  set_position(point: Point) {
    const by = b2Vec2.Subtract(point, this.get_position(), new b2Vec2());
    for (const position of this.positions()) position.Add(by);
    this.follow_particles();
  }

  get_rotation() {
    return this.angle;
  }

  set_rotation(angle: number) {
    const pivot = this.get_position();
    for (const position of this.positions()) position.Copy(turn_around(position, pivot, angle - this.angle));
    this.follow_particles();
  }

  get_linear_velocity(): Point {
    return mean(this.velocities());
  }

  set_linear_velocity(velocity: Point) {
    for (const own of this.velocities()) own.Copy(velocity);
  }

  /** As an impulse: the engine lets a force act during the first of a step's iterations only. */
  apply_force({ x, y }: Point) {
    this.jelly?.group.ApplyLinearImpulse({ x: x * TIME_STEP, y: y * TIME_STEP });
  }

  grab(point: Point): Grip {
    const distances = this.positions().map((position) => b2Vec2.Distance(position, point));
    const nearest = Math.min(...distances);
    const held = distances.indexOf(nearest);
    const offset = b2Vec2.Subtract(this.positions()[held] ?? point, point, new b2Vec2());
    return {
      pull_to: (target) => {
        const positions = this.positions();
        const from = positions[held];
        if (!from) return;
        const wanted = b2Vec2.Add(target, offset, new b2Vec2()).Subtract(from);
        wanted.Scale(GRIP.share / TIME_STEP);
        this.velocities().forEach((velocity, i) => {
          const weight = b2Vec2.Distance(positions[i] as Point, from) < GRIP.reach ? 1 : GRIP.far_weight;
          velocity.Scale(1 - weight).AddScaled(weight, wanted);
        });
      },
      release() {},
    };
  }

  on_tick() {
    if (!this.jelly) return;
    const positions = this.follow_particles();
    const velocities = this.velocities();
    const [cos, sin] = [Math.cos(this.angle), Math.sin(this.angle)];
    const drift = mean(velocities);
    const pull = SHAPE_PULL * TIME_STEP;
    this.jelly.rest.forEach(({ x, y }, i) => {
      const position = positions[i] as b2Vec2;
      const velocity = velocities[i] as b2Vec2;
      velocity.Scale(1 - DAMPING).AddScaled(DAMPING, drift);
      velocity.AddXY(
        pull * (this.centre.x + x * cos - y * sin - position.x),
        pull * (this.centre.y + x * sin + y * cos - position.y),
      );
    });
    this.apply_friction(this.jelly.group);
  }

  /** The engine's particles have none: they would slide along a floor forever, and a box would slide off them. */
  private apply_friction(group: b2ParticleGroup) {
    const { system } = this;
    const [slip, along] = [new b2Vec2(), new b2Vec2()];
    const contacts = system.GetBodyContacts().slice(0, system.GetBodyContactCount());
    for (const { index, body, mass, normal, weight } of contacts) {
      if (weight === 0 || !group.ContainsParticle(index)) continue;
      const position = system.GetPositionBuffer()[index] as b2Vec2;
      const velocity = system.GetVelocityBuffer()[index] as b2Vec2;
      body.GetLinearVelocityFromWorldPoint(position, slip).Subtract(velocity);
      b2Vec2.Skew(normal, along);
      const impulse = mass * this.get_friction() * slip.Dot(along);
      velocity.AddScaled(impulse / system.GetParticleMass(), along);
      body.ApplyLinearImpulse(along.Scale(-impulse), position, false);
    }
  }

  destroy() {
    this.jelly?.group.DestroyParticles(false);
    this.jelly?.mesh.destroy();
    this.jelly = undefined;
  }

  /** Finds the body's centre and turn by shape matching, and warps the image. */
  private follow_particles(): b2Vec2[] {
    const positions = this.positions();
    if (!this.jelly) return positions;
    this.centre = mean(positions);
    let [sin, cos] = [0, 0];
    this.jelly.rest.forEach((rest, i) => {
      // The rest places add up to nothing, so the centre drops out.
      sin += b2Vec2.Cross(rest, positions[i] as Point);
      cos += b2Vec2.Dot(rest, positions[i] as Point);
    });
    this.angle = Math.atan2(sin, cos);
    this.jelly.mesh.set_anchors(positions, this.angle);
    return positions;
  }

  private positions() {
    return this.own_part(this.system.GetPositionBuffer());
  }

  private velocities() {
    return this.own_part(this.system.GetVelocityBuffer());
  }

  /** The group moves within the buffers when others go. */
  private own_part(buffer: b2Vec2[]): b2Vec2[] {
    const group = this.jelly?.group;
    return group ? buffer.slice(group.GetBufferIndex(), group.GetBufferIndex() + group.GetParticleCount()) : [];
  }
}

function mean(points: Point[]): Point {
  const sum = { x: 0, y: 0 };
  for (const { x, y } of points) {
    sum.x += x / points.length;
    sum.y += y / points.length;
  }
  return sum;
}
