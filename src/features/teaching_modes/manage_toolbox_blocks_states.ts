import { assign_state, create_action, create_reducer } from '#app/store/actions.ts';

/** `images`: block type -> PNG data URL, kept for the next time that the toolbox manager opens. */
type ManageToolboxBlocksState = { images: Record<string, string> };

export const action_set_block_images = create_action<ManageToolboxBlocksState>('manage_toolbox_blocks/set_images');

export const manage_toolbox_blocks_states = create_reducer<ManageToolboxBlocksState>({ images: {} }, (on) => {
  on(action_set_block_images, assign_state);
});
