import { report_click } from '#app/reports/analytics.ts';
import { show_sign_in } from '#app/show_sign_in.ts';
import { stop_running } from '#editor/frame/stop_running.ts';

export function ask_to_sign_in() {
  report_click('用户信息-登录');
  stop_running();
  show_sign_in();
}
