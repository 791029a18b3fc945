import { app_store } from '#app/store/app_store.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { apply_actor_draggable, can_edit_actor_in_tuition_mode, keep_off_hidden_actors } from './hidden_actors.ts';
import { action_set_block_images } from './manage_toolbox_blocks_states.ts';
import { register_switch_mode_func } from './show_switch_mode_dialog.ts';
import { SwitchModeDialogComponent } from './switch_mode_dialog.tsx';

export function install_teaching_modes() {
  connect_editor_parts({ tuition: { can_edit_actor_in_tuition_mode, apply_actor_draggable } });
  dialogs.add({
    switch_mode: { ready: SwitchModeDialogComponent },
    manage_toolbox_blocks: {
      load: async () => (await import('./manage_toolbox_blocks_dialog.tsx')).ManageToolboxBlocksDialogComponent,
    },
  });
  register_switch_mode_func();
  keep_off_hidden_actors();
  // Blocks of a new workspace may have another language or shape.
  workspace_panel.on_inject(() => app_store.dispatch(action_set_block_images({ images: {} })));
}
