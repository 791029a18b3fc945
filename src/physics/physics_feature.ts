import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { lab_extensions } from '#blocks/toolbox/lab_cards.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import { run_hooks } from '#runtime/control/run_hooks.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { physics_blocks } from './blocks/physics_blocks.ts';
import { physics2_blocks } from './blocks/physics2_blocks.ts';
import { physics_domain_functions } from './functions/physics_functions.ts';
import { physics2_domain_functions } from './functions/physics2_functions.ts';
import { load_physics_model } from './load_physics_model.ts';
import { PhysicsManager } from './physics_manager.ts';

/** Takes the debug overlay out of the page; for the browser's console. */
const toggle_bridge = () => document.getElementById('physics_debug')?.remove();

export function install_physics() {
  const stage = get_stage_facade();
  const physics = new PhysicsManager(stage.core, () => ({ x: stage.get_mouse_x(), y: stage.get_mouse_y() }));
  block_definitions.add({ ...physics_blocks, ...physics2_blocks });
  function_groups.add({
    physics: (parts) => physics_domain_functions(parts, physics),
    physics2: (parts) => physics2_domain_functions(parts, physics),
  });
  extensions.add({ physics: { switches: ['physics', 'physics2'], start: () => physics.init() } });
  run_hooks.add({ physics: { start: ({ compiled }) => load_physics_model(stage.core, physics, compiled) } });
  lab_extensions.add({ physics2: {} });
  Object.assign(window, { toggle_bridge });
}
