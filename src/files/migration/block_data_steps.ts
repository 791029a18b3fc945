import type { BlockDataJson } from '#plyk';

/** Definitions of procedures no longer name their parameters in a field. */
export function remove_procedure_params({ blocks }: BlockDataJson) {
  for (const { type, fields } of Object.values(blocks)) if (type === 'procedures_2_defnoreturn') delete fields.PARAMS;
}

export function add_parent_ids({ blocks, connections }: BlockDataJson) {
  for (const [parent_id, children] of Object.entries(connections)) {
    for (const id of Object.keys(children)) {
      const child = blocks[id];
      if (child) child.parent_id ??= parent_id;
    }
  }
}

const with_dial = [
  'self_point_towards',
  'set_gravity',
  'set_velocity',
  'set_force',
  'physics2_set_gravity',
  'physics2_set_speed',
  'physics2_set_force',
  'physics2_set_force_in_time',
];
const with_slider = [
  'self_set_friction',
  'self_set_restitution',
  'self_set_effect_2',
  'set_volume_or_rate_2',
  'physics2_set_resilience',
  'physics2_set_roughness',
  'physics2_set_flexibility',
  'physics2_set_speed',
];

/** The numbers that a dial or a slider sets are blocks of their own kind. */
export function mark_controller_shadows({ blocks, connections }: BlockDataJson) {
  for (const [id, { type }] of Object.entries(blocks)) {
    const children = Object.entries(connections[id] ?? {});
    const has_dial = with_dial.includes(type);
    for (const [child_id, connection] of children) {
      const is_direction = children.length === 1 || (connection.type === 'input' && connection.input_name === 'dir');
      const child = blocks[child_id];
      if (child?.type !== 'math_number') continue;
      if (with_slider.includes(type) || (has_dial && is_direction)) child.type = 'controller_shadow';
    }
  }
}
