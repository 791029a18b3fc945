import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { stop_running } from '#editor/frame/stop_running.ts';

export function ask_to_sign_in() {
  report_click('用户信息-登录');
  stop_running();
  app_store.dispatch(show_dialog({ dialog_type: 'sign_in' }));
}
