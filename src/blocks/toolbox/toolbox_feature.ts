import { project_procedures } from '#blocks/engine/procedures/project_procedures.ts';
import { project_hooks } from '#document/project_hooks.ts';
import { provide_saved_parts } from '#document/saved_parts.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import { forget_flyout_blocks } from './toolbox_builder.ts';
import { toolbox_effects, toolbox_op_effect } from './toolbox_effects.ts';
import { get_toolbox_manager } from './toolbox_manager.ts';

export function install_toolbox() {
  project_doc_adapter.registerEffects(toolbox_effects, 'toolbox');
  project_doc_adapter.register_subtree_effects({ toolbox: toolbox_op_effect });
  project_hooks.add({
    toolbox: { close: forget_flyout_blocks },
    procedures: { close: () => project_procedures.clear() },
  });
  provide_saved_parts('toolbox', {
    toolbox_order: () => get_toolbox_manager().get_old_toolbox_order(),
    last_toolbox_order: () => get_toolbox_manager().get_toolbox_order(),
  });
}
