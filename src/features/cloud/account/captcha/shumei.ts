import { sdk_config } from '../environments.ts';
import { CaptchaBase, captcha_error, load_vendor, post } from './captcha_base.ts';

type Widget = {
  onReady(listener: () => void): void;
  onSuccess(listener: (result: { pass: boolean }) => void): void;
  onError(listener: (errType: string, errMsg: string) => void): void;
  onClose(listener: () => void): void;
  getValidate(): { rid: string };
  appendTo(selector: string): void;
  verify(): void;
};

export class SMCaptcha extends CaptchaBase {
  private widget?: Widget;

  async init() {
    const { dom_id, init_options, fail_callback, close_callback } = this.options;
    const start = await load_vendor<(options: object, made: (widget?: Widget) => void) => void>(
      'NEXTDATA',
      'initSMCaptcha',
    );
    const options = {
      appendTo: dom_id ? `#${dom_id}` : '',
      appid: this.product_id,
      product: 'popup',
      width: 300,
      ...init_options,
      organization: sdk_config.captcha?.shumei_organization,
    };
    const on_exchange_error = (error: unknown) =>
      fail_callback(captcha_error('success_callback triggerd fatal error', error));
    await new Promise<void>((ready, fail) => {
      start(options, (widget) => {
        if (!widget) return fail(new Error('shumei captcha init failed message: can not get instance'));
        this.widget = widget;
        widget.onReady(ready);
        widget.onClose(() => close_callback());
        widget.onSuccess((result) => {
          if (result.pass) void this.hand_over(this.get_ticket(), on_exchange_error);
          else fail_callback(captcha_error('incorrect captcha checking', result));
        });
        widget.onError((errType, errMsg) => {
          const error = captcha_error('some error occurred', { errType, errMsg });
          fail_callback(error);
          fail(error);
        });
      });
    });
  }

  show() {
    const { init_options, dom_id } = this.options;
    if (['embed', 'float'].includes(init_options?.product ?? '')) this.widget?.appendTo(`#${dom_id}`);
    else this.widget?.verify();
  }

  get_ticket() {
    return post('CHECK_AND_GET_NEXTDATA_TICKET', { rid: this.widget?.getValidate().rid, appid: this.product_id });
  }
}
