import { Plyk } from '#plyk';
import { block_definitions } from './block_definitions.ts';
import { install_block_icon_msgs } from './block_images.ts';
import { define_block_xml } from './block_xml.ts';
import type { TableBlock } from './building/block_table.ts';
import { arrange_inputs } from './building/changing_inputs.ts';
import { register_field_editors } from './building/field_editors.ts';
import { register_reactions } from './building/reactions.ts';
import { if_blocks } from './control.ts';

/** Gives the blocks to the engine. Its own blocks and extensions, and the block data provider, must be there. */
export function install_blocks() {
  install_block_icon_msgs();
  register_field_editors();
  register_reactions();
  block_definitions.each(define_block);
  for (const [type, content] of Object.entries(if_blocks)) define_block_xml(type, content);
}

const has_menu = ({ args0 = [], layout }: TableBlock) =>
  layout !== undefined || args0.some(({ type }) => type.startsWith('field_dropdown'));

function define_block(type: string, block: TableBlock) {
  const { toolbox, menus, layout, members, is_unlisted, ...definition } = block;
  const editors = has_menu(block) ? ['show_editor'] : [];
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
