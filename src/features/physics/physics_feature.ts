import { block_definitions } from '#blocks/definitions/block_definitions.ts';
import { block_images } from '#blocks/definitions/block_images.ts';
import { inline_controllers } from '#blocks/engine/fields/inline_controller_tables.ts';
import { flyout_help_texts } from '#blocks/engine/flyout_help_texts.ts';
import { added_converters } from '#blocks/generators/added_converters.ts';
import { categories } from '#blocks/toolbox/categories.ts';
import { lab_extension_items } from '#blocks/toolbox/lab_cards.ts';
import { extensions } from '#document/extensions/extension_loader.ts';
import { run_hooks } from '#runtime/control/run_hooks.ts';
import { function_groups } from '#runtime/functions/function_groups.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import physics from './block_images/physics.svg?inline';
import physics_head from './block_images/physics_head.svg?inline';
import { physics_blocks } from './blocks/physics_blocks.ts';
import { physics_controllers } from './blocks/physics_controllers.ts';
import { physics2_blocks } from './blocks/physics2_blocks.ts';
import { physics_domain_functions } from './functions/physics_functions.ts';
import { physics2_domain_functions } from './functions/physics2_functions.ts';
import { load_physics_model } from './load_physics_model.ts';
import { physics_categories, physics_help } from './physics_categories.ts';
import { PhysicsManager } from './physics_manager.ts';

let manager: PhysicsManager | undefined;

/** Made on first use: features are installed before there is a stage. */
function get_physics() {
  const stage = get_stage_facade();
  manager ??= new PhysicsManager(stage.core, () => ({ x: stage.get_mouse_x(), y: stage.get_mouse_y() }));
  return manager;
}

/** Takes the debug overlay out of the page; for the browser's console. */
const toggle_bridge = () => document.getElementById('physics_debug')?.remove();

export function install_physics() {
  block_images.add({ BLOCK_PHYSICS_ICON: physics, BLOCK_PHYSICS2_HEAD: physics_head });
  categories.add(physics_categories);
  added_converters.add({ physics: async () => (await import('./physics_converters.ts')).physics_converters });
  flyout_help_texts.add(physics_help);
  block_definitions.add({ ...physics_blocks, ...physics2_blocks });
  inline_controllers.add(physics_controllers);
  function_groups.add({
    physics: (parts) => physics_domain_functions(parts, get_physics()),
    physics2: (parts) => physics2_domain_functions(parts, get_physics()),
  });
  extensions.add({ physics: { switches: ['physics', 'physics2'], start: () => get_physics().init() } });
  run_hooks.add({ physics: { start: ({ compiled }) => load_physics_model(get_physics(), compiled) } });
  lab_extension_items.add({ physics2: { image: '#iconshipin1', report_name: '物理', is_new: true } });
  Object.assign(window, { toggle_bridge });
}
