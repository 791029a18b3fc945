import './dialog_frame.css';
import { type CSSProperties, type ReactNode, useLayoutEffect } from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { blur_editor, unblur_editor } from './editor_blur.ts';
import { Modal } from './modal.tsx';

type CloseButton = boolean | { icon_id?: string; icon_size?: number; style?: CSSProperties; classname?: string };

type DialogFrameProps = {
  class_name?: string;
  /** The heading of a question or a small form. */
  title?: ReactNode;
  /** Stands above the heading, and centres the texts. */
  image?: ReactNode;
  /** It fills the screen, and its parts bring their own measures. */
  is_window?: boolean;
  close_btn: CloseButton;
  should_hide_mask?: boolean;
  /** The editor stays sharp behind the dialog: the question may be about what is seen there. */
  is_editor_clear?: boolean;
  close_on_mask_click?: boolean;
  on_open?: () => void;
  /** The user closed the dialog without an answer. */
  on_cancel?: () => void;
  /** Stands before that: calls `cancel` if the dialog may go. */
  cancel_guard?: (cancel: () => void) => void;
  /** What Escape does where there is no close button. */
  on_escape?: () => void;
  /** The main answer, which the Enter key gives. */
  on_enter?: () => void;
  /** Called whenever the dialog goes, also after an answer: closing what is closed must change nothing. */
  on_request_close: () => void;
  children?: ReactNode;
};

const WINDOW_CLOSE_BUTTON: CloseButton = { icon_id: '#iconicon_close', icon_size: 16 };

/** The frame of all dialogs of the editor: centred, with the editor out of focus behind it. */
export function DialogFrame(props: DialogFrameProps) {
  const { title, image, is_window, should_hide_mask = false, close_on_mask_click = false, is_editor_clear } = props;
  const close_btn = is_window && props.close_btn === true ? WINDOW_CLOSE_BUTTON : props.close_btn;
  const text = useText();
  useLayoutEffect(() => {
    if (is_editor_clear) return;
    blur_editor();
    return unblur_editor;
  }, [is_editor_clear]);
  return (
    <Modal
      show
      className={class_names(
        is_window ? 'dialog-window' : title !== undefined && 'dialog-card',
        Boolean(image) && 'with-image',
        props.class_name,
      )}
      wrapClassName="old-tv4-dialog"
      closeBtn={
        typeof close_btn === 'object'
          ? { style: close_btn.style, classname: close_btn.classname, id: close_btn.icon_id, size: close_btn.icon_size }
          : close_btn
      }
      closeLabel={text(sign_names.close)}
      mask={!should_hide_mask}
      maskClose={close_on_mask_click}
      header={null}
      footer={null}
      closeAnimation={false}
      top="center"
      centerShowUp
      onOpen={props.on_open}
      onCancel={props.on_cancel}
      cancelGuard={props.cancel_guard}
      onEscape={props.on_escape}
      onEnter={props.on_enter}
      onClose={props.on_request_close}
    >
      {image}
      {title !== undefined && <h2>{title}</h2>}
      {props.children}
    </Modal>
  );
}
