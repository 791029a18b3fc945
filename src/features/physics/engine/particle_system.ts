import type { b2Fixture, b2World } from '@box2d/core';
import { type b2ParticleSystem, b2ParticleSystemDef } from '@box2d/particles';
import { PARTICLE_RADIUS, px_to_m } from './physics_constants.ts';

type CollisionCallback = { ReportFixtureAndParticle(fixture: b2Fixture, child: number, particle: number): void };

/** The system in which all soft bodies of a world live. The world's contact filter must be set before. */
export function create_particle_system(world: b2World): b2ParticleSystem {
  const system = world.CreateParticleSystem(
    Object.assign(new b2ParticleSystemDef(), {
      radius: px_to_m(PARTICLE_RADIUS),
      density: 0.1,
      pressureStrength: 0.012,
      elasticStrength: 0.053,
      destroyByAge: false,
    }),
  );
  // The engine stops a particle at a fixture's surface without asking the filter, so nothing could pass through.
  const filter = world.GetContactManager().m_contactFilter;
  const callback = (system as unknown as { SolveCollision_callback: CollisionCallback }).SolveCollision_callback;
  const stop_particle = callback.ReportFixtureAndParticle.bind(callback);
  callback.ReportFixtureAndParticle = (fixture, child, particle) => {
    if (filter.ShouldCollideFixtureParticle(fixture, system, particle)) stop_particle(fixture, child, particle);
  };
  // The engine lets particles push a body from twice their radius, so that it would float above a soft image.
  const update_body_contacts = system.UpdateBodyContacts.bind(system);
  system.UpdateBodyContacts = () => {
    update_body_contacts();
    for (const contact of system.GetBodyContacts().slice(0, system.GetBodyContactCount())) {
      contact.weight = Math.max(0, 2 * contact.weight - 1);
    }
  };
  return system;
}
