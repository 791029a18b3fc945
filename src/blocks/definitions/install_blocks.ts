import { Plyk } from '#plyk';
import { advanced_blocks } from './advanced.ts';
import { block_definitions } from './block_definitions.ts';
import { install_block_icon_msgs } from './block_images.ts';
import { define_block_xml } from './block_xml.ts';
import type { BlockTable, TableBlock } from './building/block_table.ts';
import { arrange_inputs } from './building/changing_inputs.ts';
import { register_field_editors } from './building/field_editors.ts';
import { register_reactions } from './building/reactions.ts';
import { clone_blocks } from './clones.ts';
import { control_blocks, if_blocks } from './control.ts';
import { controller_shadow } from './controller_shadow.ts';
import { device_motion_blocks } from './device_motion.ts';
import { dialog_blocks } from './dialogs.ts';
import { event_blocks } from './events.ts';
import { list_blocks } from './lists.ts';
import { looks_blocks } from './looks.ts';
import { motion_blocks } from './motion.ts';
import { operator_blocks } from './operators.ts';
import { pen_blocks } from './pen.ts';
import { scene_transition_block } from './scene_transition.ts';
import { sensing_blocks } from './sensing.ts';
import { sound_blocks } from './sound.ts';
import { variable_blocks } from './variables.ts';
import { video_blocks } from './video.ts';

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
  video_blocks,
  advanced_blocks,
  controller_shadow,
];

/** Gives the blocks to the engine. Its own blocks and extensions, and the block data provider, must be there. */
export function install_blocks() {
  install_block_icon_msgs();
  register_field_editors();
  register_reactions();
  for (const table of core_blocks) block_definitions.add(table);
  block_definitions.each(define_block);
  for (const [type, content] of Object.entries(if_blocks)) define_block_xml(type, content);
}

/** Its field opens the piano. */
const WITHOUT_MENU = 'midi_get';

const has_menu = ({ args0 = [], layout }: TableBlock) =>
  layout !== undefined || args0.some(({ type }) => type.startsWith('field_dropdown'));

function define_block(type: string, { toolbox, layout, members, is_unlisted, ...definition }: TableBlock) {
  const editors = has_menu({ ...definition, toolbox, layout }) && type !== WITHOUT_MENU ? ['show_editor'] : [];
  const record = { ...definition, extensions: [...(definition.extensions ?? []), ...editors] };
  Plyk.Blocks[type] = {
    ...members,
    init() {
      this.jsonInit(record);
      if (!layout) return;
      const first = this.inputList.length;
      this.updateShape_ = () => arrange_inputs(this, layout(this), first);
      this.updateShape_();
    },
  };
  if (!is_unlisted) define_block_xml(type, toolbox);
}
