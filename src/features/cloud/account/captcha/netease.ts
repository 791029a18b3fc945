/*
 * Runs the NetEase popup, either in the caller's element or, without a `dom_id`, over a mask of
 * its own. `init` loads the script, creates the widget and opens it straight away. A passed check
 * is exchanged for a ticket, after which the mask is taken down.
 */
import { CaptchaBase, captcha_error, load_vendor, MASK_STYLE, post, remove_later } from './captcha_base.ts';
import { appendDomNode, simpleHash } from './page_tools.ts';

type Widget = { popUp(): void };
type Start = (options: object, ready: (widget: Widget) => void, fail: (error: unknown) => void) => void;

const [MASK_ID, INNER_ID] = [simpleHash('mask'), simpleHash('inner')];

function add_mask(width: number) {
  // Centres the popup by moving its 2px anchor back by half the width and half its own size: a
  // width of 300 gives `calc(50% - 151px)`.
  const place = `calc(50% - ${width / 2 + 1}px)`;
  const innerHTML = `<div id="${INNER_ID}" style="position: absolute; left: ${place}; top: ${place}; width: 2px; height: 2px"></div>`;
  if (!document.getElementById(MASK_ID)) void appendDomNode('div', { id: MASK_ID, innerHTML }, MASK_STYLE);
}

export class NeteaseCaptcha extends CaptchaBase {
  private widget?: Widget;

  /** Shows the widget, too. */
  async init() {
    const { dom_id, init_options, fail_callback, close_callback } = this.options;
    const start = await load_vendor<Start>('NETEASE', 'initNECaptcha');
    // Only now: a mask over a widget that never comes could not be closed.
    if (!dom_id) add_mask(Number.parseFloat(String(init_options?.width)) || 300);
    const element = `#${dom_id || INNER_ID}`;
    const options = {
      captchaId: this.product_id,
      element,
      appendTo: element,
      mode: 'popup',
      width: 300,
      ...init_options,
      // The handlers follow the spread, so `init_options` can change the width but not replace
      // them.
      onVerify: (error: unknown, data: { validate: string }) => {
        // A wrong attempt keeps the mask, so the user can try again. `hand_over` passes a failed
        // exchange to `fail_callback` and still resolves, so the mask goes then too.
        if (error) fail_callback(captcha_error('incorrect captcha checking', error));
        else void this.hand_over(this.get_ticket(data.validate)).then(() => this.clearMask());
      },
      onError: (error: unknown) => fail_callback(captcha_error('fatal error occurred', error)),
      onClose: () => {
        close_callback();
        this.clearMask();
      },
    };
    this.widget = await new Promise((ready, fail) => {
      start(options, ready, (cause) => {
        const error = captcha_error('some error occurred', cause);
        this.clearMask();
        fail_callback(error);
        // The caller hears of a failed start twice: through `fail_callback` and as the rejection
        // of `init`.
        fail(error);
      });
    });
    this.show();
  }

  show() {
    this.widget?.popUp();
  }

  clearMask() {
    remove_later(MASK_ID);
  }

  get_ticket(validate: string) {
    return post('CHECK_AND_GET_NETEASE_TICKET', { validate, appid: this.product_id });
  }
}
