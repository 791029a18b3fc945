import { ask_to_sign_in } from '#app/ask_to_sign_in.ts';
import { report_click } from '#app/reports/analytics.ts';
import { stop_running } from '#editor/frame/stop_running.ts';

export function sign_in() {
  report_click('用户信息-登录');
  stop_running();
  return ask_to_sign_in();
}
