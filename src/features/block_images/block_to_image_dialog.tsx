/*
 * Shows one block image from the dialog settings in the store and offers it as a download. The
 * image is copied on mount and its setting is cleared on unmount.
 */
import './block_image_dialogs.css';
import { useLayoutEffect, useState } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props } from '#app/store/dialog_state.ts';
import { Plyk } from '#plyk';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/**
 * Merges the setting into the store's own interface, so both the writer and the selector below are
 * typed.
 */
declare module '#app/store/dialog_state.ts' {
  interface DialogSettings {
    /** The image is a PNG data URL. */
    block_to_image_dialog_setting?: { block_image_base64: string };
  }
}

/** Shows the image of a script, to be saved. */
export function BlockToImageDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  const setting = useAppSelector((state) => state.dialog_state.setting.block_to_image_dialog_setting);
  // Keeps the first value, so clearing the setting later does not blank the picture.
  const [block_image_src] = useState(setting?.block_image_base64);
  // The effect does nothing but return its cleanup, so a large data URL does not stay in the store
  // after closing.
  useLayoutEffect(
    () => () => void dispatch(set_dialog_props({ block_to_image_dialog_setting: undefined })),
    [dispatch],
  );
  const download = () => {
    // A link that is never added to the page; clicking it makes the browser save the data URL
    // under the translated name.
    const link = { href: block_image_src, download: `${Plyk.Msg.BLOCK_IMAGE_FILENAME}.png` };
    Object.assign(document.createElement('a'), link).click();
  };
  return (
    <DialogFrame
      title={Plyk.Msg.CONVERT_BLOCK_TO_IMAGE}
      close_btn
      on_request_close={() => dispatch(close_dialog({ dialog_type: type }))}
    >
      <div className="block-image-sheet">
        <img src={block_image_src} srcSet={block_image_src && `${block_image_src} 2x`} alt="block_image.png" />
      </div>
      <DialogActions action={{ label: text('blocks_pic/download'), disable: !block_image_src, on_click: download }} />
    </DialogFrame>
  );
}
