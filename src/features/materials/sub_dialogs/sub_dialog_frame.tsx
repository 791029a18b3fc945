import { type ReactNode, useState } from 'react';
import { DialogFrame } from '#ui_kit/dialogs/dialog_frame.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { useSession } from '../view/session_context.ts';

/** Closes the sub-dialog that calls it, and none that has taken its place. */
export function useCloseSubDialog() {
  const { store } = useSession();
  const [own] = useState(store.get().shown_dialog);
  return () => {
    if (store.get().shown_dialog === own) store.set({ shown_dialog: undefined, current_audio: undefined });
  };
}

type SubDialogFrameProps = {
  /** Message id. */
  title: string;
  /** The material that it is about, at its left. */
  preview?: ReactNode;
  children: ReactNode;
};

export function SubDialogFrame({ title, preview, children }: SubDialogFrameProps) {
  const text = useText();
  return (
    <DialogFrame class_name="material-sub-dialog" close_btn on_request_close={useCloseSubDialog()}>
      {preview && <aside>{preview}</aside>}
      <div className="material-sub-dialog-main">
        <h2>{text(title)}</h2>
        {children}
      </div>
    </DialogFrame>
  );
}
