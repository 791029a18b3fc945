import { broadcast_manager } from './broadcast_manager.ts';

type Place = { mouse_position: [x: number, y: number]; is_move_to_default: boolean };
type Hook<Pasted, Answer> = (
  pasted: Pasted,
  mouse_position: Place['mouse_position'],
  is_move_to_default: boolean,
) => Place & Answer;

/** A workspace that shows what it is about to paste: one block, or several. */
type PastingWorkspace = {
  set_pre_paste(hook: Hook<Element, { xml_block: Element }>): void;
  set_pre_paste_extend(hook: Hook<Element[], { xml_blocks: Element[] }>): void;
};

/** Pasted blocks bring the broadcast names that they use into the scene. */
export function register_ws_pre_paste(workspace: PastingWorkspace) {
  workspace.set_pre_paste((xml_block, mouse_position, is_move_to_default) => {
    broadcast_manager.add_broadcast_from_xml(xml_block);
    return { xml_block, mouse_position, is_move_to_default };
  });
  workspace.set_pre_paste_extend((xml_blocks, mouse_position, is_move_to_default) => {
    for (const block of xml_blocks) broadcast_manager.add_broadcast_from_xml(block);
    return { xml_blocks, mouse_position, is_move_to_default };
  });
}
