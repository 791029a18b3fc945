import { get_client_config } from '#app/config/client_config.ts';
import { get_ipc_renderer } from '#app/desktop/desktop_bridge.ts';
import { app_store } from '#app/store/app_store.ts';
import { set_server_data } from '#app/store/common_state.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { EMobile, LINK_PORT } from '#phone_protocol';
import { get_vorn } from '#runtime/vorn_instance.ts';
import {
  close_mobile_control_client,
  has_other_editor_phones,
  init_mobile_control_client,
  NO_SERVER,
  type ServerDataListener,
} from './controller_client.ts';
import { is_link_service_ready, link_service_client } from './link_service_client.ts';

type ServerStart = { is_success: boolean; port?: string };

const LEFT_NOTICES = {
  mobile_1: 'mobile_control/toast/1p_unconnected',
  mobile_2: 'mobile_control/toast/2p_unconnected',
};

const { dispatch } = app_store;
let is_starting = false;
/** From a start until the category is removed. */
let is_wanted = false;

const on_controller_server_data: ServerDataListener = ({ device, ...data }, forced) => {
  const { mobile_list } = app_store.get_state().common_state.server_data;
  const left = Object.values(EMobile).filter((phone) => (forced ? mobile_list[phone] : phone === device));
  for (const phone of left) dispatch(show_toast({ content: LEFT_NOTICES[phone], type: 'notice' }));
  if (forced) dispatch(close_dialog({ dialog_type: 'mobile_control' }));
  dispatch(set_server_data(data));
};

async function start_server(): Promise<ServerStart> {
  const desktop = get_ipc_renderer();
  if (desktop) return desktop.invoke('init_server_socket');
  link_service_client.start();
  if (await is_link_service_ready()) return link_service_client.call(['controller', 'init_server_socket']);
  return { is_success: false };
}

/** Starts the controller server and connects to it. */
export async function start_mobile_control() {
  is_wanted = true;
  if (is_starting) return;
  is_starting = true;
  try {
    const { is_success, port = String(LINK_PORT) } = await start_server();
    // A page that came by this computer's address in the network may not call 127.0.0.1.
    const { hostname } = new URL(get_client_config().link_service);
    if (is_success && is_wanted)
      init_mobile_control_client(get_vorn(), `ws://${hostname}:${port}`, on_controller_server_data);
    // Without a server the dialog offers a retry, and no QR code that leads nowhere.
    dispatch(set_server_data({ web_not_maker: !is_success }));
  } catch (error) {
    console.error(error);
  } finally {
    is_starting = false;
  }
}

export function stop_mobile_control() {
  is_wanted = false;
  close_mobile_control_client();
}

link_service_client.on('READY', () => is_wanted && !has_other_editor_phones() && void start_mobile_control());
link_service_client.on('DISCONNECT', () => dispatch(set_server_data({ ...NO_SERVER, web_not_maker: true })));
