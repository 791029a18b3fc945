/*
 * Runs the Geetest widget. `init` loads the script, fetches the start parameters from the platform
 * and waits until the widget is ready; `show` then opens it. Once solved, its three validation
 * values are exchanged for a ticket through `hand_over`.
 */
import { CaptchaBase, load_vendor, post } from './captcha_base.ts';
import { retry } from './page_tools.ts';

type Widget = Record<'onReady' | 'onSuccess' | 'onError' | 'onClose', (listener: () => void) => void> & {
  getValidate(): Record<'geetest_challenge' | 'geetest_validate' | 'geetest_seccode', string> | undefined;
  appendTo(selector: string): void;
  verify(): void;
};
type StartParameters = { gt: string; challenge: string; success: number; new_captcha: boolean };

export class GeetestCaptcha extends CaptchaBase {
  private widget?: Widget;

  async init() {
    const { init_options = { product: 'bind', width: '300px' }, fail_callback, close_callback } = this.options;
    const start = await load_vendor<(options: object, made: (widget: Widget) => void) => void>(
      'GEETEST',
      'initGeetest',
    );
    const { data } = await retry(3, () => post<StartParameters>('GET_GEETEST_PARAMS', { appid: this.product_id }));
    const { gt, challenge, success, new_captcha } = data;
    await new Promise<void>((ready, fail) => {
      // `success` is a number: 0 makes `offline` true. `init_options` comes last and can override
      // the parameters.
      start({ gt, challenge, offline: !success, new_captcha, ...init_options }, (widget) => {
        this.widget = widget;
        widget.onReady(ready);
        widget.onSuccess(() => this.hand_over(this.get_ticket()));
        // Closing after a solved captcha is no cancellation: `getValidate` then has a result, and
        // `close_callback` is not called.
        widget.onClose(() => widget.getValidate() || close_callback());
        // After `onReady` the promise is settled, so a later error reaches the caller through
        // `fail_callback` alone.
        widget.onError(() => {
          fail_callback();
          fail(new Error('Got error in Geetest captcha.'));
        });
      });
    });
  }

  show() {
    const { init_options, dom_id } = this.options;
    // Missing options count as "bind", matching the default in `init`. Any other product is placed
    // in the page and needs `dom_id`.
    if (init_options && init_options.product !== 'bind') this.widget?.appendTo(`#${dom_id}`);
    else this.widget?.verify();
  }

  get_ticket() {
    const { geetest_challenge, geetest_validate, geetest_seccode } = this.widget?.getValidate() ?? {};
    return post('CHECK_AND_GET_GEETEST_TICKET', {
      geetest_challenge,
      geetest_validate,
      geetest_seccode,
      appid: this.product_id,
    });
  }
}
