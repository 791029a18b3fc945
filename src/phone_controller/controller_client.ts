/** The editor's connection to the controller server. */
import { io, type Socket } from 'socket.io-client';
import type { ControllerServerData } from '#app/store/common_state.ts';
import { EClientType, type EMobile, ESocketEvents, type HostData, READINGS } from '#phone_protocol';
import type { Vorn } from '#vorn';
import { phone_actions } from './phone_hats.ts';

/** `device` names a phone that has just left. `forced`: another editor has taken the server over. */
export type ServerDataListener = (data: Partial<ControllerServerData> & { device?: EMobile }, forced: boolean) => void;

/** A phone that leaves between question and answer never answers. */
const READING_LIMIT = 2000;
/** The server asks the system for the Wi-Fi name, which may take two seconds. */
const HOST_LIMIT = 5000;

export const NO_SERVER = { mobile_list: {}, ip: '', port: '', wifi: '' };

let socket: Socket | undefined;

export function init_mobile_control_client(vorn: Vorn, port: string, on_data: ServerDataListener) {
  if (socket?.connected) return;
  socket?.close();
  const own = io(`ws://127.0.0.1:${port}`, {
    query: { type: EClientType.TAVLON },
    transports: ['websocket'],
    reconnection: false,
    forceNew: true,
  });
  socket = own;
  own.on(ESocketEvents.MOBILE_LIST, (data) => on_data(data, false));
  for (const [event, action_of] of Object.entries(phone_actions)) {
    own.on(event, (payload) => vorn.get_runtime_manager().send_action(action_of(payload)));
  }
  own.on(ESocketEvents.FORCE_DISCONNECT, () => {
    on_data(NO_SERVER, true);
    own.close();
  });
  own.on(ESocketEvents.CONNECT_ERROR, () => on_data(NO_SERVER, false));
  own.on('disconnect', () => on_data(NO_SERVER, false));
}

export const close_mobile_control_client = () => void socket?.close();

/** Nothing without a connection, or without a reply in time. */
function ask<Reply>(request: [event: string, payload?: object], reply_event: string, limit: number) {
  const asked = socket;
  return new Promise<Reply | undefined>((resolve) => {
    if (!asked?.active) return resolve(undefined);
    const end = (reply?: Reply) => {
      clearTimeout(timer);
      asked.off(reply_event, end);
      resolve(reply);
    };
    const timer = setTimeout(end, limit);
    asked.on(reply_event, end).emit(...request);
  });
}

/** One coordinate of a phone's joystick or tilt; 0 unless the phone answers with a number. */
export async function request_reading(reading: keyof typeof READINGS, device: EMobile, coordinate: string) {
  const { request, [device]: reply_event } = READINGS[reading];
  const reply = await ask<{ value?: Record<string, unknown> }>([request, { device }], reply_event, READING_LIMIT);
  const value = reply?.value?.[coordinate];
  return typeof value === 'number' ? value : 0;
}

export const request_controller_host = () => ask<HostData>(['get_host'], 'host', HOST_LIMIT);

export const vibrate_phone = (device: EMobile) => void socket?.emit(ESocketEvents.VIBRATE, { device });

export const force_disconnect_phone = (device: EMobile) =>
  void socket?.emit(ESocketEvents.FORCE_DISCONNECT, { device });
