/*
 * Runs the Aliyun slider in a dialog built here. `init` loads the vendor's script and puts the
 * panel on the page, and `show` starts the slider inside it, so `init` must have finished first.
 * The result of a solved slider is exchanged at the platform for a ticket, which goes to the
 * success callback.
 */
import { sdk_config } from '../environments.ts';
import { CaptchaBase, load_vendor, MASK_STYLE, post, remove_later } from './captcha_base.ts';
import { appendDomNode } from './page_tools.ts';

type Loader = { use(name: string, loaded: (state: unknown, module: { init(options: object): unknown }) => void): void };

const [WRAPPER_ID, SLIDER_ID, CLOSE_ID] = [
  'aliyun_captcha_dom_wrapper_id',
  'aliyun_captcha_dom_id',
  'aliyun_captcha_dom_close_id',
];
const SCENE = 'nc_login_h5';
const PANEL = `
  <div style="position: absolute; inset: 0; box-sizing: border-box; width: 400px; height: 130px; margin: auto; padding: 20px; background: #fff">
    <div style="margin-bottom: 20px; font-size: 20px">拖动下方滑块完成验证</div>
    <div id="${SLIDER_ID}"></div>
    <a id="${CLOSE_ID}" style="position: absolute; top: 20px; right: 20px; color: blue; cursor: pointer">关闭</a>
  </div>`;

const app_key = () => sdk_config.captcha?.aliyun_app_key;

export class AliyunCaptcha extends CaptchaBase {
  private loader?: Loader;

  async init() {
    this.loader = await load_vendor<Loader>('ALIYUN', 'AWSC');
    // A panel that is still on the page is used again, as a second one would duplicate the ids.
    if (!document.getElementById(SLIDER_ID))
      await appendDomNode('div', { id: WRAPPER_ID, innerHTML: PANEL }, MASK_STYLE);
    const close = () => {
      this.options.close_callback();
      this.clearMask();
    };
    document.getElementById(CLOSE_ID)?.addEventListener('click', close, { once: true });
  }

  show() {
    const { success_callback, fail_callback } = this.options;
    const success = (result: object) =>
      this.get_ticket(result).then((answer) => {
        // A failed exchange leaves the panel open, whether the status is not 200 or the request is
        // rejected. Only success and the close link remove it.
        if (answer.status !== 200) return fail_callback(answer);
        success_callback(answer.data.ticket, answer.data.appid ?? '');
        this.clearMask();
      }, fail_callback);
    // Makes a handler that reports the vendor's error to the caller before it throws.
    const raise = (message: string) => (error: unknown) => {
      fail_callback(error);
      throw new Error(message);
    };
    const options = {
      appkey: app_key(),
      scene: SCENE,
      renderTo: SLIDER_ID,
      success,
      fail: raise('验证失败'),
      error: raise('验证异常'),
    };
    // Does nothing before `init`, as there is no loader yet. The widget is published as
    // `window.nc`.
    this.loader?.use('nc', (_state, module) => Object.assign(window, { nc: module.init(options) }));
  }

  clearMask() {
    remove_later(WRAPPER_ID);
  }

  get_ticket(result: object) {
    // `result` is spread last, so its fields win over `appKey` and `scene` if names coincide.
    return post('CHECK_AND_GET_ALIYUN_TICKET', { appKey: app_key(), scene: SCENE, ...result });
  }
}
