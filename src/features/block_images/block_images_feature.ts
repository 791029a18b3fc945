/*
 * Registers the two dialogs about block images and gives the editor a function that draws one
 * block as an image and opens the dialog showing it. The drawing code and both dialogs are
 * imported on first use.
 */
import { app_store } from '#app/store/app_store.ts';
import { set_dialog_props, show_dialog } from '#app/store/dialog_state.ts';
import { connect_editor_parts } from '#document/editor_parts.ts';
import { Plyk } from '#plyk';
import { dialogs } from '#ui_kit/dialogs/dialogs.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';

async function show_block_to_image_dialog(block_id: string) {
  try {
    const { block_to_png } = await import('#blocks/images/block_images.ts');
    const block = Plyk.mainWorkspace?.get_block_by_id(block_id);
    if (!block) return;
    const block_image_base64 = await block_to_png(block);
    // Must come before the dialog opens, since the dialog copies the image once, when it mounts.
    app_store.dispatch(set_dialog_props({ block_to_image_dialog_setting: { block_image_base64 } }));
    app_store.dispatch(show_dialog({ dialog_type: 'block_to_image' }));
  } catch (error) {
    console.error(error);
    show_error_toast('blocks_pic/failed');
  }
}

export function install_block_images() {
  connect_editor_parts({ show_block_to_image_dialog });
  dialogs.add({
    block_to_image: { load: async () => (await import('./block_to_image_dialog.tsx')).BlockToImageDialogComponent },
    blocks_pic: { load: async () => (await import('./blocks_pic_dialog.tsx')).BlocksPicDialogComponent },
  });
}
