import { get_toolbox_manager } from '#blocks/toolbox/toolbox_manager.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { type ProjectDocument, TOOLBOX_SWITCHES } from '#document/project_document.ts';
import { project_hooks } from '#document/project_hooks.ts';

function choose_board({ theatre, toolbox }: ProjectDocument) {
  const manager = get_toolbox_manager();
  const flags = manager.get_toolbox_state_from_entity({ ...theatre.scenes, ...theatre.actors }, 'tpx', toolbox);
  const board = TOOLBOX_SWITCHES.find((name) => flags[name] && manager.is_hardware_toolbox(name));
  if (board) editor_parts.switch_hardware_by_block_set?.(board);
  else editor_parts.remove_hardware_device?.();
}

export function install_hardware() {
  project_hooks.add({ hardware: { open: choose_board } });
}
