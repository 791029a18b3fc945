import { CaptchaBase, load_vendor, post } from './captcha_base.ts';

type Result = { ret: number; ticket: string; randstr: string };
type Widget = { show(): void };

const [SOLVED, FAILED, CLOSED] = [0, 1, 2];

export class VxTencentCaptcha extends CaptchaBase {
  private widget?: Widget;

  async init() {
    const { dom_id, fail_callback, close_callback } = this.options;
    const TencentCaptcha = await load_vendor<new (...settings: unknown[]) => Widget>('TENCENT', 'TencentCaptcha');
    const on_result = (result?: Result) => {
      if (result?.ret === SOLVED) void this.hand_over(this.get_ticket(result.ticket, result.randstr));
      else if (result?.ret === FAILED) fail_callback();
      else if (result?.ret === CLOSED) close_callback();
    };
    const holder = dom_id ? [document.getElementById(dom_id)] : [];
    this.widget = new TencentCaptcha(...holder, this.product_id, on_result, {});
  }

  show() {
    this.widget?.show();
  }

  get_ticket(tencentTicket: string, randomStr: string) {
    return post('CHECK_AND_GET_TENCENT_TICKET', { appid: this.product_id, tencentTicket, randomStr });
  }
}
