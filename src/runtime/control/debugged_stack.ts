import { type Block, Plyk } from '#plyk';

/** The first block of the stack that runs by itself; it glows meanwhile. */
let root_id: string | undefined;

export const get_debugged_stack = () => root_id;

const set_glow = (id: string, on: boolean) => Plyk.mainWorkspace?.get_block_by_id(id)?.set_glow_stack(on);

export function mark_debugged_stack(root: Block) {
  root_id = root.id;
  set_glow(root.id, true);
}

export function unmark_debugged_stack() {
  if (root_id !== undefined) set_glow(root_id, false);
  root_id = undefined;
}
