/** What the editor, the controller server and the phones say to each other. */

export const EMobile = { MOBILE1: 'mobile_1', MOBILE2: 'mobile_2' } as const;
export type EMobile = (typeof EMobile)[keyof typeof EMobile];

/** The handshake's query key `type`. */
export const EClientType = { MOBILE: 'mobile', TAVLON: 'tavlon' } as const;

export const ESocketEvents = {
  CONNECT_SUCCESS: 'connect_success',
  CONNECT_ERROR: 'connect_error',
  FORCE_DISCONNECT: 'force_disconnect',
  SLIDE: 'slide',
  SLOPE: 'slope',
  GET_SLOPE_VALUE: 'get_slope_value',
  MOBILE1_SLOPE_VALUE: 'mobile1_slope_value',
  MOBILE2_SLOPE_VALUE: 'mobile2_slope_value',
  FUNC_BTN_DOWN: 'func_btn_down',
  FUNC_BTN_UP: 'func_btn_up',
  FUNC_BTN_CLICK: 'func_btn_click',
  SHAKE: 'shake',
  GET_ROCKER: 'get_rocker',
  MOBILE1_ROCKER: 'mobile1_rocker',
  MOBILE2_ROCKER: 'mobile2_rocker',
  VIBRATE: 'vibrate',
  MOBILE_LIST: 'mobile_list',
} as const;

/** What a phone is asked for, by the event of its answer. The editor gets that under a name that says which phone. */
export const READINGS = {
  rocker: {
    request: ESocketEvents.GET_ROCKER,
    mobile_1: ESocketEvents.MOBILE1_ROCKER,
    mobile_2: ESocketEvents.MOBILE2_ROCKER,
  },
  slope_value: {
    request: ESocketEvents.GET_SLOPE_VALUE,
    mobile_1: ESocketEvents.MOBILE1_SLOPE_VALUE,
    mobile_2: ESocketEvents.MOBILE2_SLOPE_VALUE,
  },
} as const;

/** The socket id of each connected phone. */
export type MobileList = Partial<Record<EMobile, string>>;

/** Where the phones find the server. `wifi` is empty on a wired network. */
export type HostData = { ip: string; port: string; wifi: string };

/** The server's port in the desktop process, and in the link service that a browser uses. */
export const DESKTOP_PORT = 11_222;
export const LINK_PORT = 11_223;

/** The path of the page that makes a phone a controller. */
export const PAGE_PATH = '/tavlon4/';

/** A phone that marks its readings `is_streamed` sends each change without being asked. */
export type Reading = { value?: Record<string, unknown>; is_streamed?: boolean };
