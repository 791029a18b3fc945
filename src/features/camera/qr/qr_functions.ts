/*
 * Connects the QR blocks to two overlays through the store. A call sets the flag that shows the
 * scanner or the result, and ends once that flag is false again. The scanned text travels through
 * `qrscan_result` in the camera state, which the scanner fills and `get_recognition_result` reads.
 * When a run ends, both flags and the text are reset, so no overlay or old result reaches the next
 * run.
 */
import { is_mobile } from '#app/device/device_detect.ts';
import { app_store } from '#app/store/app_store.ts';
import { action_set_show_qrscan_result } from '#document/theatre/theatre_actions.ts';
import type { FunctionParts, FunctionTable } from '#runtime/functions/function_parts.ts';
import { show_function_notice } from '#runtime/functions/messages.ts';
import { on_run_end } from '#runtime/functions/run_end.ts';
import { answer_of } from '#stage/panel/ask_answer.ts';
import type { DomainFunction } from '#vorn';
import { set_qrscan_result, set_show_scanner } from '../camera_state.ts';
import { when_closed } from '../when_closed.ts';

const { dispatch } = app_store;

export function qr_domain_functions({ vorn, scanner_command_queue }: FunctionParts): FunctionTable {
  on_run_end(vorn.get_event_bus(), () => {
    dispatch(set_show_scanner(false));
    dispatch(set_qrscan_result(''));
    dispatch(action_set_show_qrscan_result(false));
  });

  const scan: DomainFunction = (_args, interpreter_id, entity_id, { runtime_manager }) => {
    if (is_mobile()) return show_function_notice('camera_qr_not_wechat_error', 'notice', 2000);
    scanner_command_queue.store({
      lock: runtime_manager.get_thread_lock(entity_id, interpreter_id),
      execute(done) {
        dispatch(set_show_scanner(true));
        // The flag has to be true by now, since `when_closed` resolves at the first store change
        // that finds it false.
        void when_closed((state) => state.camera_state.show_scanner).then(done);
      },
      // Clearing the flag also settles the `when_closed` of a scan under way, so its `done` still
      // follows.
      cancel: () => dispatch(set_show_scanner(false)),
    });
  };

  return {
    turn_on_the_camera: scan,
    turn_on_the_qrcode_camera: scan,
    display_recognition_result() {
      dispatch(action_set_show_qrscan_result(true));
      return when_closed((state) => state.theatre_state.show_qrscan_result);
    },
    get_recognition_result: () => answer_of(app_store.get_state().camera_state.qrscan_result),
  };
}
