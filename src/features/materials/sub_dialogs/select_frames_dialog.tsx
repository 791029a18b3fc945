import { useState } from 'react';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { num_of_frames } from '../dialog/dialog_store.ts';
import { type SelectionChange, toggle_all_frames, toggle_frame } from '../dialog/frame_selection.ts';
import { material_display_name, resource_urls_of } from '../material_item.ts';
import { type MaterialItem, PAINTER_FRAME_LIMIT } from '../material_library.ts';
import { show_frame_limit } from '../material_toast.ts';
import { MaterialPreview, Thumbnail } from '../view/material_preview.tsx';
import { useDialogState, useSession } from '../view/session_context.ts';
import { SubDialogFrame, useCloseSubDialog } from './sub_dialog_frame.tsx';

/** Picks the frames of a material that go to the paint editor. */
export function SelectFramesDialog({ item }: { item: MaterialItem }) {
  const text = useText();
  const { choice } = useSession();
  const close = useCloseSubDialog();
  const room = PAINTER_FRAME_LIMIT - useDialogState(num_of_frames);
  const [selection, set_selection] = useState([0]);
  const urls = resource_urls_of(item);
  const change = (changed: SelectionChange) => {
    set_selection(changed.selection);
    if (changed.is_limited) show_frame_limit();
  };
  const confirm = () => {
    const frames = selection.flatMap((index) => urls[index] ?? []);
    choice.choose_frame_from_dialog(item, frames);
    close();
  };
  const preview = (
    <>
      <MaterialPreview item={item} is_animated />
      <b>{material_display_name(item.name)}</b>
    </>
  );
  return (
    <SubDialogFrame title="material_dialog/dialog/add_frame" preview={preview}>
      <ul className="material-frames">
        {urls.map((url, index) => {
          const is_selected = selection.includes(index);
          return (
            // biome-ignore lint/suspicious/noArrayIndexKey: a frame may come twice
            <li key={index} className={class_names('material-tile', is_selected && 'chosen')}>
              <button
                type="button"
                className="material-tile-face"
                aria-pressed={is_selected}
                onClick={() => change(toggle_frame(selection, index, room))}
              >
                <Thumbnail url={url} />
                <span className="material-name">{index + 1}</span>
              </button>
              {is_selected && <Icon id="#iconbaise1" size={20} class_name="material-mark" />}
            </li>
          );
        })}
      </ul>
      <div className="material-answers">
        <label className="material-switch">
          <input
            type="checkbox"
            checked={selection.length === urls.length}
            onChange={() => change(toggle_all_frames(selection, urls.length, room))}
          />
          {text('material_dialog/dialog/add_frame_dialog/all_select')}
        </label>
        <ZuiButton width={136} disable={selection.length === 0} onClick={confirm}>
          {`${text('material_dialog/dialog/add_frame_dialog/confirm')}(${selection.length})`}
        </ZuiButton>
      </div>
    </SubDialogFrame>
  );
}
