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

/** The inputs that a dial sets. */
const directions = ['dir', 'degrees'];

/** The numbers that a dial or a slider sets are blocks of their own kind, also while another block covers them. */
export function mark_controller_shadows({ blocks, connections }: BlockDataJson) {
  for (const [id, { type, shadows = {} }] of Object.entries(blocks)) {
    const has_controller = (input: string) =>
      with_slider.includes(type) || (with_dial.includes(type) && directions.includes(input));
    for (const [input, shadow] of Object.entries(shadows)) {
      if (has_controller(input)) shadows[input] = shadow.replace(/(?<=\stype=["'])math_number\b/, 'controller_shadow');
    }
    for (const [child_id, connection] of Object.entries(connections[id] ?? {})) {
      const child = blocks[child_id];
      if (child?.type !== 'math_number' || connection.type !== 'input') continue;
      if (has_controller(connection.input_name)) child.type = 'controller_shadow';
    }
  }
}
