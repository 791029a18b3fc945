/** The one conversion of the page. It outlasts its dialog, which the user may shrink to a toast to go on editing. */
import { useSyncExternalStore } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { remove_toast, show_toast, update_toast } from '#app/store/toast_state.ts';
import { draw_crop } from '../cover/crop_view.tsx';
import type { Framing } from '../cover/framing.ts';
import { Conversion, type ConversionState, ConvertStatus } from './conversion.ts';
import { CONVERSION_TOAST } from './open_convert_to_exe_dialog.ts';
import { upload_pack } from './upload_pack.ts';

export const ICON_SIZE = 296;

type Order = {
  work_id: string;
  name: string;
  icon: { url: string; framing: Framing };
  /** The user has no conversion left after this one. */
  is_last: boolean;
};
export type RunningConversion = ConversionState & { order: Order };

let conversion: Conversion | undefined;
let running: RunningConversion | undefined;
const listeners = new Set<() => void>();

export const convert_text = (name: string) => `dialogs/convert_to_exe_dialog/${name}`;

function toast_of({ status, progress }: ConversionState) {
  const looks =
    status === ConvertStatus.SUCCESS
      ? { type: 'success', content: 'minimum_convert_success', button: 'minimum_convert_download' }
      : status === ConvertStatus.FAIL
        ? { type: 'error', content: 'minimum_convert_fail', button: 'minimum_convert_show' }
        : { type: 'progress', content: 'minimum_converting', button: 'minimum_convert_show' };
  const restore = () => app_store.dispatch(show_dialog({ dialog_type: 'convert_to_exe' }));
  return {
    id: CONVERSION_TOAST,
    type: looks.type,
    content: convert_text(looks.content),
    has_dots: status === ConvertStatus.CONVERTING,
    btn: { text: convert_text(looks.button), on_click: restore },
    progress: Math.max(progress, 1),
    timeout: false as const,
  };
}

function set_running(next: RunningConversion | undefined) {
  running = next;
  if (next) app_store.dispatch(update_toast(toast_of(next)));
  for (const listener of listeners) listener();
}

export function stop_conversion() {
  conversion?.stop();
  conversion = undefined;
  set_running(undefined);
}

/** Stops the conversion before it. */
export function start_conversion(order: Order) {
  const { work_id, name, icon } = order;
  conversion?.stop();
  conversion = new Conversion(
    () => upload_pack(work_id, name, () => draw_crop(icon.url, icon.framing, ICON_SIZE)),
    (state) => {
      if (state.status === ConvertStatus.SUCCESS && order.is_last) report_click('档转坊-转换次数归零');
      set_running({ ...state, order });
    },
  );
  set_running({ ...conversion.state, order });
}

/** The dialog takes the toast's place, and gives it back when it closes while the conversion goes on. */
function subscribe(listener: () => void) {
  listeners.add(listener);
  app_store.dispatch(remove_toast(CONVERSION_TOAST));
  return () => {
    listeners.delete(listener);
    if (running) app_store.dispatch(show_toast(toast_of(running)));
  };
}

export const useRunningConversion = () => useSyncExternalStore(subscribe, () => running);
