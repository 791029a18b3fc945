import { slider } from '#blocks/engine/fields/inline_controller_tables.ts';

const dial = { angle_table_style: 'linear-gradient(90deg, #C63E3B 12%, #EA6A30 91%)' };

export const physics_controllers = {
  set_gravity: dial,
  set_velocity: dial,
  set_force: dial,
  self_set_friction: slider(0, 1, 'small', 'large'),
  self_set_restitution: slider(0, 1, 'no_effect', 'bounce'),
  physics2_set_gravity: dial,
  physics2_set_speed: dial,
  physics2_set_force: dial,
  physics2_set_force_in_time: dial,
  physics2_set_resilience: slider(0, 1, 'weak', 'strong'),
  physics2_set_roughness: slider(0, 1, 'smooth', 'rough'),
  physics2_set_flexibility: slider(1, 100, 'little_soft', 'super_soft'),
};
