/*
 * Shows a static explanation in two pictures: a sample script beside an imitation of its menu,
 * then the image that results. Nothing is produced here, and the action button merely closes the
 * dialog as the close button does.
 */
import './block_image_dialogs.css';
import { useDispatch } from 'react-redux';
import { close_dialog } from '#app/store/dialog_state.ts';
import { SAMPLE_SCRIPT, useBlockImage } from '#blocks/images/use_block_image.ts';
import { Plyk } from '#plyk';
import { DialogActions, DialogFrame, Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Explains how to get an image of a script. */
export function BlocksPicDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  // One drawing serves both figures, so the picture before and after is the same script.
  const sample = useBlockImage(SAMPLE_SCRIPT);
  const close = () => dispatch(close_dialog({ dialog_type: type }));
  // The menu entries are only a picture of the real menu, hence plain list items hidden from
  // screen readers. They reuse the menu's own messages, so the wording matches in each language.
  return (
    <DialogFrame class_name="blocks-pic" title={text('blocks_pic/title')} close_btn on_request_close={close}>
      <div className="blocks-pic-steps">
        <figure>
          <div className="blocks-pic-workspace">
            <img src={sample} alt="" />
            <ul aria-hidden="true">
              <li>{Plyk.Msg.COLLAPSE_BLOCK}</li>
              <li>{Plyk.Msg.CONVERT_BLOCK_TO_IMAGE}</li>
            </ul>
          </div>
        </figure>
        <Icon id="#iconimg_arrow" size={32} />
        <figure>
          <div className="block-image-sheet">
            <img src={sample} alt="" />
          </div>
          <figcaption>{text('blocks_pic/picture_name')}</figcaption>
        </figure>
      </div>
      <p>{text('blocks_pic/picture_description')}</p>
      <DialogActions action={{ label: text('blocks_pic/get_it'), on_click: close }} />
    </DialogFrame>
  );
}
