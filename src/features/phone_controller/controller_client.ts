/** The editor's connection to the controller server. */
import { io, type Socket } from 'socket.io-client';
import type { ControllerServerData } from '#app/store/common_state.ts';
import { EClientType, type EMobile, ESocketEvents, type HostData, READINGS, type Reading } from '#phone_protocol';
import type { Vorn } from '#vorn';
import { type PhoneEvent, phone_actions } from './phone_hats.ts';

/** `device` names a phone that has just left. `forced`: another editor has taken the server over. */
export type ServerDataListener = (data: Partial<ControllerServerData> & { device?: EMobile }, forced: boolean) => void;

/** A phone that leaves between question and answer never answers. */
const READING_LIMIT = 2000;
/** The server asks the system for the Wi-Fi name, which may take two seconds. */
const HOST_LIMIT = 5000;
/** After this long without a word, a phone that streams is asked whether it is still there. */
const STREAM_CHECK = 1000;

export const NO_SERVER = { mobile_list: {}, ip: '', port: '', wifi: '' };

let socket: Socket | undefined;
/** Another editor has the phones. The server gives them back when that one closes. */
let is_replaced = false;
/** By reply event: the latest readings of phones that send every change by themselves. */
const streamed = new Map<string, { reading: Reading; check_at: number }>();

/** It reconnects by itself, as after the computer has slept. What another editor has taken over, it takes back. */
export function init_mobile_control_client(vorn: Vorn, url: string, on_data: ServerDataListener) {
  if (socket?.connected && !is_replaced) return;
  socket?.close();
  is_replaced = false;
  const own = io(url, {
    query: { type: EClientType.TAVLON },
    transports: ['websocket'],
    forceNew: true,
  });
  socket = own;
  const held = new Map<string | undefined, PhoneEvent>();
  function act(event: keyof typeof phone_actions, payload: PhoneEvent) {
    vorn.get_runtime_manager().send_action(phone_actions[event](payload));
    const { sub_type: button } = phone_actions.func_btn_up(payload);
    if (event === ESocketEvents.FUNC_BTN_DOWN) held.set(button, payload);
    if (event === ESocketEvents.FUNC_BTN_UP) held.delete(button);
  }
  const tell: ServerDataListener = (data, forced) => {
    // A phone that is gone cannot say that its buttons come up, and a sprite would run on for ever.
    for (const pressed of held.values())
      if (!Object.hasOwn(data.mobile_list ?? {}, pressed.device)) act(ESocketEvents.FUNC_BTN_UP, pressed);
    on_data(data, forced);
  };
  const follow = (has_phones: boolean) => {
    is_replaced = !has_phones;
    // By itself it takes the phones from nobody.
    own.io.reconnection(has_phones);
    streamed.clear();
  };
  own.on(ESocketEvents.MOBILE_LIST, (data) => {
    follow(true);
    tell(data, false);
  });
  for (const event of Object.values(READINGS).flatMap((events) => [events.mobile_1, events.mobile_2])) {
    own.on(event, (reading: Reading) => {
      if (reading.is_streamed) streamed.set(event, { reading, check_at: Date.now() + STREAM_CHECK });
    });
  }
  for (const event of Object.keys(phone_actions) as (keyof typeof phone_actions)[]) {
    own.on(event, (payload) => act(event, payload));
  }
  own.on(ESocketEvents.FORCE_DISCONNECT, () => {
    follow(false);
    tell(NO_SERVER, true);
  });
  own.on(ESocketEvents.CONNECT_ERROR, () => tell(NO_SERVER, false));
  own.on('disconnect', () => tell(NO_SERVER, false));
}

export const close_mobile_control_client = () => void socket?.close();

export const has_other_editor_phones = () => is_replaced;

/** Nothing without a connection, or without a reply in time. */
function ask<Reply>(request: [event: string, payload?: object], reply_event: string, limit: number) {
  const asked = socket;
  return new Promise<Reply | undefined>((resolve) => {
    if (!asked?.active || is_replaced) return resolve(undefined);
    const end = (reply?: Reply) => {
      clearTimeout(timer);
      asked.off(reply_event, end);
      resolve(reply);
    };
    const timer = setTimeout(end, limit);
    asked.on(reply_event, end).emit(...request);
  });
}

/**
 * One coordinate of a phone's joystick or tilt; 0 unless the phone gives a number.
 * A streamed reading is there at once: a game's loop that waited for the network would lose most of its frames.
 */
export function read_coordinate(kind: keyof typeof READINGS, device: EMobile, coordinate: string) {
  const { request, [device]: reply_event } = READINGS[kind];
  const ask_phone = () => ask<Reading>([request, { device }], reply_event, READING_LIMIT);
  function coordinate_of(reading: Reading | undefined) {
    const value = reading?.value?.[coordinate];
    return typeof value === 'number' ? value : 0;
  }
  const latest = streamed.get(reply_event);
  if (!latest) return ask_phone().then(coordinate_of);
  if (Date.now() > latest.check_at) {
    latest.check_at = Number.POSITIVE_INFINITY;
    void ask_phone().then((reply) => reply?.is_streamed || streamed.delete(reply_event));
  }
  return coordinate_of(latest.reading);
}

export const request_controller_host = () => ask<HostData>(['get_host'], 'host', HOST_LIMIT);

export const vibrate_phone = (device: EMobile) => void socket?.emit(ESocketEvents.VIBRATE, { device });

export const force_disconnect_phone = (device: EMobile) =>
  void socket?.emit(ESocketEvents.FORCE_DISCONNECT, { device });
