import { sdk_config } from '../environments.ts';
import { PLATFORM_CAPTCHA_API } from '../paths.ts';
import { type SdkResponse, VelmoraRequest } from '../request.ts';
import { load_script } from './page_tools.ts';

export type CaptchaOptions = {
  /** What the captcha guards, such as a phone number. */
  identity: string;
  scene?: string;
  /** The element that holds the widget; empty for a popup. */
  dom_id?: string;
  success_callback: (ticket: string, product_id: string) => void;
  fail_callback: (error?: unknown) => void;
  close_callback: () => void;
  /** Overrides the captcha id of the rule. */
  product_id?: string;
  init_options?: { product?: string; width?: number | string; [option: string]: unknown };
};

export type Captcha = { init(): Promise<void>; show(): void };

export const platform_request = new VelmoraRequest({ hostType: 'platform' });

export const post = <T = { ticket: string; appid?: string }>(key: keyof typeof PLATFORM_CAPTCHA_API, data: object) =>
  platform_request.dispatch_request<T>({ method: 'POST', url: PLATFORM_CAPTCHA_API[key], data });

/** The element id under which each script is loaded. The URLs are configuration. */
export const CAPTCHA_SCRIPTS = {
  FINGER_PRINT_2: 'finger-print',
  GEETEST: 'geetest-captcha',
  TENCENT: 'TENCENT_GT',
  NEXTDATA: 'SM_GT',
  NETEASE: 'NETEASE_GT',
  ALIYUN: 'ALIYUN_GT',
};

/** What a vendor's script publishes on the page, after loading the script where it is missing. */
export async function load_vendor<T>(vendor: keyof typeof CAPTCHA_SCRIPTS, entry_point: string): Promise<T> {
  const url = sdk_config.captcha?.scripts[vendor];
  if (url && !Reflect.has(window, entry_point)) await load_script(url, CAPTCHA_SCRIPTS[vendor]);
  if (!Reflect.has(window, entry_point)) throw new Error(`The ${vendor} captcha did not load.`);
  return Reflect.get(window, entry_point);
}

/** Above the editor's dialogs. */
export const MASK_STYLE = 'position: fixed; inset: 0; z-index: 9999; background: rgb(0 0 0 / 0.5)';

export const remove_later = (id: string) => void setTimeout(() => document.getElementById(id)?.remove(), 600);

export const captcha_error = (message: string, error: unknown) => ({ message, error });

/** A vendor's widget, whose result is exchanged for a ticket at the maker's platform. */
export abstract class CaptchaBase implements Captcha {
  protected readonly options: CaptchaOptions;
  protected readonly product_id: string;

  constructor(options: CaptchaOptions, { appid }: { appid: string }) {
    this.options = options;
    this.product_id = options.product_id ?? appid;
  }

  abstract init(): Promise<void>;
  abstract show(): void;

  protected hand_over(exchange: Promise<SdkResponse<{ ticket: string }>>, on_error = this.options.fail_callback) {
    return exchange.then(({ data }) => this.options.success_callback(data.ticket, this.product_id)).catch(on_error);
  }
}

/** No captcha is asked for: the ticket came with the rule. */
export class DisableCaptcha implements Captcha {
  private readonly options: CaptchaOptions;
  private readonly ticket?: string;

  constructor(options: CaptchaOptions, ticket?: string) {
    this.options = options;
    this.ticket = ticket;
  }

  async init() {}

  show() {
    if (this.ticket) this.options.success_callback(this.ticket, '');
    else this.options.fail_callback();
  }
}
