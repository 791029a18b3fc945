/*
 * Holds the dialog together: it creates one session, hands it to the parts through the context and
 * tells it when to load and when the sign-in has changed. The sub-dialogs stand beside the frame
 * but inside the context, as they work on the same session. Escape and the frame's close request
 * both end in the session's cancel.
 */
import './material_dialog.css';
import { useEffect, useRef, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { DialogFrame } from '#ui_kit/dialogs/dialog_frame.tsx';
import { create_dialog_session } from '../dialog/dialog_session.ts';
import { MaterialSubDialog } from '../sub_dialogs/material_sub_dialog.tsx';
import { ChosenItemsStrip } from './chosen_items_strip.tsx';
import { MaterialDialogFooter } from './material_dialog_footer.tsx';
import { MaterialDialogHeader } from './material_dialog_header.tsx';
import { MaterialGrid } from './material_grid.tsx';
import { MaterialSidebar } from './material_sidebar.tsx';
import { SessionContext } from './session_context.ts';

/** The material library. Whoever opens it sets `material_dialog_state` first. */
export function MaterialDialog() {
  // The function itself is passed, not its result, so later renders keep the first session instead
  // of creating new ones.
  const [session] = useState(create_dialog_session);
  const { is_painter } = session.store.get();

  // Not when the frame has opened: the first tiles should be there while it does.
  useEffect(() => void session.on_load(), [session]);

  const is_login = useAppSelector((state) => state.userinfo_state.is_login);
  // Starts with the present value, so the first run of the effect sees no change and does not call
  // the session a second time next to on_load.
  const was_login = useRef(is_login);
  useEffect(() => {
    if (was_login.current !== is_login) void session.on_sign_in_change();
    was_login.current = is_login;
  }, [session, is_login]);

  return (
    <SessionContext value={session}>
      <DialogFrame
        class_name="material-dialog-frame"
        is_window
        close_btn={!is_painter}
        on_escape={session.cancel}
        on_request_close={session.cancel}
      >
        <div id="material-dialog" className={class_names(is_painter && 'for-painter')}>
          <MaterialDialogHeader />
          <MaterialSidebar />
          <MaterialGrid />
          <ChosenItemsStrip />
          {is_painter && <MaterialDialogFooter />}
        </div>
      </DialogFrame>
      <MaterialSubDialog />
    </SessionContext>
  );
}
