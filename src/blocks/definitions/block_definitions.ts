import { create_registry } from '#app/registry.ts';
import { add_reference_field } from '#document/references/entity_reference_fields.ts';
import type { BlockTable, TableBlock } from './building/block_table.ts';
import { clone_blocks } from './clones.ts';
import { control_blocks } from './control.ts';
import { controller_shadow } from './controller_shadow.ts';
import { device_motion_blocks } from './device_motion.ts';
import { dialog_blocks } from './dialogs.ts';
import { event_blocks } from './events.ts';
import { incompatible_blocks } from './incompatible.ts';
import { list_blocks } from './lists.ts';
import { looks_blocks } from './looks.ts';
import { motion_blocks } from './motion.ts';
import { operator_blocks } from './operators.ts';
import { pen_blocks } from './pen.ts';
import { scene_transition_block } from './scene_transition.ts';
import { sensing_blocks } from './sensing.ts';
import { sound_blocks } from './sound.ts';
import { variable_blocks } from './variables.ts';

/** Every block of the editor by its type. An extension adds its table when it starts. */
export const block_definitions = create_registry<TableBlock>('block');

/** Documents are searched for what their scripts name, also before there is a workspace. */
block_definitions.each((type, { menus = {} }) => {
  for (const [field, { names = [] }] of Object.entries(menus)) add_reference_field(type, field, names);
});

/** The core's blocks, those included that only older projects hold. */
const core_blocks: BlockTable[] = [
  event_blocks,
  scene_transition_block,
  control_blocks,
  clone_blocks,
  motion_blocks,
  looks_blocks,
  dialog_blocks,
  sound_blocks,
  pen_blocks,
  sensing_blocks,
  device_motion_blocks,
  operator_blocks,
  variable_blocks,
  list_blocks,
  incompatible_blocks,
  controller_shadow,
];

for (const table of core_blocks) block_definitions.add(table);
