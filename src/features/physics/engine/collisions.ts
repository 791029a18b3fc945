import { type b2Body, b2ContactFilter, type b2Fixture, type b2World } from '@box2d/core';
import type { b2ParticleSystem } from '@box2d/particles';
import { physics_pair_key } from './physics_constants.ts';

const id_of_body = (body: b2Body): string => body.GetUserData();
const id_of_particle = (system: b2ParticleSystem, index: number): string => system.GetGroupBuffer()[index]?.m_userData;

/** Who may collide with whom, and who touches whom. Actors and walls go by their ids alike. */
export class Collisions extends b2ContactFilter {
  private readonly forbidden = new Map<string, Set<string>>();
  /** Pair keys of all that touched in a step of the last frame that had any: a ball that bounces does so in one alone. */
  private readonly contacts = new Set<string>();

  /** Tells whether that changes anything. */
  set_allowed(a: string, b: string, is_allowed: boolean): boolean {
    if (this.is_allowed(a, b) === is_allowed) return false;
    for (const [one, other] of [[a, b] as const, [b, a] as const]) {
      const others = this.forbidden.get(one) ?? new Set();
      if (is_allowed) others.delete(other);
      else others.add(other);
      this.forbidden.set(one, others);
    }
    return true;
  }

  forget(id: string) {
    for (const other of this.forbidden.get(id) ?? []) this.forbidden.get(other)?.delete(id);
    this.forbidden.delete(id);
  }

  override ShouldCollide(a: b2Fixture, b: b2Fixture) {
    return this.is_allowed(id_of_body(a.GetBody()), id_of_body(b.GetBody()));
  }

  override ShouldCollideFixtureParticle(fixture: b2Fixture, system: b2ParticleSystem, index: number) {
    return this.is_allowed(id_of_body(fixture.GetBody()), id_of_particle(system, index));
  }

  override ShouldCollideParticleParticle(system: b2ParticleSystem, a: number, b: number) {
    const [one, other] = [id_of_particle(system, a), id_of_particle(system, b)];
    return one === other || this.is_allowed(one, other);
  }

  /** Before the steps of a frame. */
  forget_contacts() {
    this.contacts.clear();
  }

  /** After each step. */
  read_contacts(world: b2World, system: b2ParticleSystem) {
    for (let contact = world.GetContactList(); contact; contact = contact.GetNext()) {
      const [one, other] = [contact.GetFixtureA().GetBody(), contact.GetFixtureB().GetBody()];
      if (contact.IsTouching()) this.contacts.add(physics_pair_key(id_of_body(one), id_of_body(other)));
    }
    if (system.GetParticleCount() === 0) return;
    for (const { index, body, weight } of system.GetBodyContacts().slice(0, system.GetBodyContactCount())) {
      if (weight > 0) this.contacts.add(physics_pair_key(id_of_particle(system, index), id_of_body(body)));
    }
    for (const { indexA, indexB } of system.GetContacts().slice(0, system.GetContactCount())) {
      const [one, other] = [id_of_particle(system, indexA), id_of_particle(system, indexB)];
      if (one !== other) this.contacts.add(physics_pair_key(one, other));
    }
  }

  /** Whether two of them, hard or soft, have touched since the frame before. */
  are_touching(one: string, other: string) {
    return [physics_pair_key(one, other), physics_pair_key(other, one)].some((key) => this.contacts.has(key));
  }

  private is_allowed(a: string, b: string) {
    return !this.forbidden.get(a)?.has(b);
  }
}
