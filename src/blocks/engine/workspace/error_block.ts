import { type BlockSvg, change_look, Plyk } from '#plyk';
import { scroll_block_into_view } from './scroll_block_into_view.ts';

const MARK = 'blocklyError';

const find_block = (id: string | undefined) => (id && Plyk.mainWorkspace?.get_block_by_id(id)) || null;

/** Marks the block at which a program failed and brings it into view; false when the scripts shown lack it. */
export function highlight_error_block(block_id: string | undefined): boolean {
  const block = find_block(block_id);
  if (!block) return false;
  for (let at: BlockSvg | null = block; at; at = at.get_collapsed_surround_parent()) {
    const folded = at;
    // As an edit it would be a step to undo, and take away those of co-editors.
    change_look(folded, () => folded.set_collapsed(false));
  }
  scroll_block_into_view(block.id);
  block.get_svg_root().classList.add(MARK);
  return true;
}

export function unhighlight_error_block(block_id: string) {
  find_block(block_id)?.get_svg_root().classList.remove(MARK);
}
