/*
 * Lets the user pick how the chosen images are added, then confirm or cancel. The pick stays local
 * until confirming passes it to the session, while the number of frames comes from the dialog
 * state and is shown on the confirm button.
 */
import { useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { useText } from '#ui_kit/use_text.ts';
import type { FrameType } from '../dialog/dialog_session.ts';
import { num_of_frames } from '../dialog/dialog_store.ts';
import { with_count } from './chosen_items_strip.tsx';
import { useDialogState, useSession } from './session_context.ts';

/**
 * The const assertion keeps 'single' and 'multi' as literal types; widened to string they would
 * not fit set_frame_type.
 */
const frame_types = [
  ['single', 'material_dialog/footer/add_one_frame'],
  ['multi', 'material_dialog/footer/add_multi_frame'],
] as const;

/** For the paint editor: asks whether the images go into one frame or each into its own. */
export function MaterialDialogFooter() {
  const text = useText();
  const { handle_chosen_confirm, cancel } = useSession();
  // At 0 the confirm button is disabled, so an empty choice is not confirmed from here.
  const count = useDialogState(num_of_frames);
  const [frame_type, set_frame_type] = useState<FrameType>('single');
  const confirm = () => {
    // Whatever is not 'single' is reported as multi-frame, so a third type would need its own
    // text.
    report_click(frame_type === 'single' ? '选择添加到单帧' : '选择添加到多帧');
    handle_chosen_confirm(frame_type);
  };
  return (
    <footer className="material-footer">
      {frame_types.map(([type, label]) => (
        <label key={type} className="material-switch">
          <input type="radio" name="frame_type" checked={type === frame_type} onChange={() => set_frame_type(type)} />
          {text(label)}
        </label>
      ))}
      <ZuiButton type="secondary" width={96} margin="0 0 0 auto" dataReport="素材库导入取消" onClick={cancel}>
        {text('material_dialog/cancel')}
      </ZuiButton>
      <ZuiButton width={136} disable={count === 0} dataReport="素材库确认" onClick={confirm}>
        {with_count(text('material_dialog/footer/add'), count)}
      </ZuiButton>
    </footer>
  );
}
