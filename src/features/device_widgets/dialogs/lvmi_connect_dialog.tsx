import './connect_dialogs.css';
import { useEffect, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { sleep } from '#app/utils/sleep.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { device_widget_manager } from '../device_widget_manager.ts';
import { set_connected } from '../device_widget_state.ts';
import { ServiceUnreachable } from '../lvmi/authorization.ts';
import { get_device_widget_state } from '../widget_category.ts';

const TEXTS = 'device_widget/lvmi_connect_dialog';
const PAUSE = 1000;

const { dispatch } = app_store;
const tell = (result: 'succ' | 'fail' | 'unreachable') =>
  dispatch(show_toast({ content: `${TEXTS}_${result}`, type: result === 'succ' ? 'success' : 'error' }));
const close = () => dispatch(close_dialog({ dialog_type: 'lvmi_connect' }));

/** Goes on when the dialog is cancelled: the user may still be authorizing in another window. */
async function attempt(type: string, show_progress: (percent: number) => void) {
  try {
    await sleep(PAUSE);
    show_progress(30);
    await device_widget_manager.connect(type);
    show_progress(100);
    await sleep(PAUSE);
    dispatch(set_connected(true));
    tell('succ');
    // The menus know the devices' names now.
    workspace_panel.refresh_workspace_from_doc();
  } catch (error) {
    dispatch(set_connected(false));
    tell(error instanceof ServiceUnreachable ? 'unreachable' : 'fail');
  }
  close();
}

async function cancel() {
  close();
  await sleep(PAUSE);
  if (!get_device_widget_state().connected) tell('fail');
}

export function LvmiConnnectDialog() {
  const text = useText();
  const widget_type = useAppSelector(({ device_widget_state }) => device_widget_state.widget_type);
  const [percent, set_percent] = useState(0);
  useEffect(() => {
    if (widget_type) void attempt(widget_type, set_percent);
  }, [widget_type]);
  return (
    <DialogFrame class_name="widget-dialog" close_btn={false} on_request_close={close}>
      <b>{percent}%</b>
      <progress max={100} value={percent} />
      <p>{text(`${TEXTS}_authorization`)}</p>
      <DialogActions back={{ label: text(`${TEXTS}_cancel`), on_click: cancel }} />
    </DialogFrame>
  );
}
