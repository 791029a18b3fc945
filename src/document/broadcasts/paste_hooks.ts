import type { WorkspaceSvg } from '#plyk';
import { broadcast_manager } from './broadcast_manager.ts';

/** Pasted blocks bring the broadcast names that they use into the scene. */
export function register_ws_pre_paste(workspace: WorkspaceSvg) {
  workspace.set_pre_paste((xml_block, mouse_position, is_move_to_default) => {
    broadcast_manager.add_broadcast_from_xml(xml_block);
    return { xml_block, mouse_position, is_move_to_default };
  });
  workspace.set_pre_paste_extend((xml_blocks, mouse_position, is_move_to_default) => {
    for (const block of xml_blocks) broadcast_manager.add_broadcast_from_xml(block);
    return { xml_blocks, mouse_position, is_move_to_default };
  });
}
