import { create_action, create_reducer } from '#app/store/actions.ts';

export const set_qrscan_result = create_action<string>('camera/set_qrscan_result');
export const set_show_scanner = create_action<boolean>('camera/set_show_scanner');

export const camera_state = create_reducer({ qrscan_result: '', show_scanner: false }, (on) => {
  on(set_qrscan_result, (state, qrscan_result) => ({ ...state, qrscan_result }));
  on(set_show_scanner, (state, show_scanner) => ({ ...state, show_scanner }));
});
