import { type b2Body, b2ContactFilter, type b2Fixture } from '@box2d/core';
import type { b2ParticleSystem } from '@box2d/particles';
import { physics_pair_key, TOUCHING_WEIGHT } from './physics_constants.ts';

const id_of_body = (body: b2Body): string => body.GetUserData();
const id_of_particle = (system: b2ParticleSystem, index: number): string => system.GetGroupBuffer()[index]?.m_userData;

/** Who may collide with whom, and who touches whom. Actors and walls go by their ids alike. */
export class Collisions extends b2ContactFilter {
  private readonly forbidden = new Map<string, Set<string>>();
  /** Pair keys of the last step's contacts in which a soft body took part. */
  private readonly soft_contacts = new Set<string>();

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

  /** After each step. */
  read_soft_contacts(system: b2ParticleSystem) {
    this.soft_contacts.clear();
    if (system.GetParticleCount() === 0) return;
    for (const { index, body, weight } of system.GetBodyContacts().slice(0, system.GetBodyContactCount())) {
      if (weight < TOUCHING_WEIGHT) continue;
      this.soft_contacts.add(physics_pair_key(id_of_particle(system, index), id_of_body(body)));
    }
    for (const { indexA, indexB } of system.GetContacts().slice(0, system.GetContactCount())) {
      const [one, other] = [id_of_particle(system, indexA), id_of_particle(system, indexB)];
      if (one !== other) this.soft_contacts.add(physics_pair_key(one, other));
    }
  }

  /** Whether the actor with that engine body, hard or soft, touched the other in the last step. */
  are_touching(body: b2Body, other_id: string): boolean {
    for (let edge = body.GetContactList(); edge; edge = edge.next) {
      if (edge.contact.IsTouching() && id_of_body(edge.other) === other_id) return true;
    }
    if (this.soft_contacts.size === 0) return false;
    const id = id_of_body(body);
    return [physics_pair_key(id, other_id), physics_pair_key(other_id, id)].some((key) => this.soft_contacts.has(key));
  }

  private is_allowed(a: string, b: string) {
    return !this.forbidden.get(a)?.has(b);
  }
}
