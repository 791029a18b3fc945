/** The one board of the open project, and its driver. */
import { get_client_config } from '#app/config/client_config.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { refresh_toolbox } from '#blocks/toolbox/toolbox_builder.ts';
import type { BlockShowState } from '#document/project_document.ts';
import { get_vorn } from '#runtime/vorn_instance.ts';
import { open_socket, type PortInfo } from './assistant/assistant_socket.ts';
import { connect_device } from './devices/connect_device.ts';
import type { HardwareDevice } from './devices/hardware_device.ts';
import { device_type_ids, hardware_device_table } from './hardware_device_table.ts';
import {
  action_add_hardware_toolbox,
  action_remove_hardware_toolbox,
  action_set_hardware_connect,
  type DeviceTypeId,
} from './hardware_state.ts';
import { send_microbit_actions } from './microbit/microbit_actions.ts';

const { dispatch } = app_store;
export const get_hardware_state = () => app_store.get_state().hardware_state;

/**
 * Set for as long as the project has a board, whether or not its port is open. It changes only in
 * add_hardware_device and remove_hardware_device, each of which also tells the store.
 */
let device: HardwareDevice | undefined;

export const get_current_hardware = () => device;

export function get_board_info() {
  const { device_type_id } = get_hardware_state();
  return device_type_id && hardware_device_table[device_type_id];
}

export function add_hardware_device(type_id: DeviceTypeId) {
  if (get_hardware_state().device_type_id === type_id) return;
  // Must come before the new driver is stored: it works on `device`, and would otherwise take down
  // the new board instead of the old one.
  remove_hardware_device();
  device = hardware_device_table[type_id].create(open_socket(get_client_config().hardware_assistant));
  device.on('disconnected', report_loss);
  send_microbit_actions(get_vorn(), device);
  dispatch(action_add_hardware_toolbox(type_id));
}

export function remove_hardware_device() {
  if (!device) return;
  // With the listeners gone first, closing the port below cannot reach report_loss.
  const { sps } = device.removeAllListeners();
  // The socket is closed only after the port. Nobody waits for this, so a new board can be added
  // while the old one is still closing.
  void device.disconnect().then(() => sps.disconnect());
  device = undefined;
  dispatch(action_remove_hardware_toolbox());
}

/**
 * If several switches are on, the first in the order of device_type_ids wins; if none is, the
 * result is undefined.
 */
export const find_board_of = (switches: Partial<BlockShowState>) =>
  device_type_ids.find((type_id) => switches[hardware_device_table[type_id].set_blocks]);

/** A category that is switched off takes its board along; one that is on brings one, if there is none. */
export function follow_switches(changes: Partial<BlockShowState>) {
  const board = get_board_info();
  if (board && changes[board.set_blocks] === false) remove_hardware_device();
  // The changes are laid over the stored switches, so they count even if the store does not have
  // them yet. When one board's category goes off and another's is on, the first board has just
  // been removed and the other is added below.
  const type_id = find_board_of({ ...app_store.get_state().toolbox_state, ...changes });
  if (!type_id || device) return;
  add_hardware_device(type_id);
  refresh_toolbox('', false);
}

export async function connect_board(port: PortInfo, on_install: () => void) {
  const connecting = device;
  if (!connecting) return 'connect_failed';
  const configURL = new URL('hardware/', document.baseURI).href;
  const outcome = await connect_device(connecting, port, { configURL, on_install });
  // During the wait the board may have been removed or replaced. The outcome then belongs to the
  // old driver, and must not mark the new one as connected.
  if (connecting !== device) return 'connect_failed';
  if (outcome === 'connect_success') show_connection(port.comName);
  return outcome;
}

export function disconnect_board() {
  // First, so that the closing port is not taken for a loss.
  show_connection(undefined);
  void device?.disconnect();
}

export function reset_hardware_device() {
  if (device?.firmwareReady) device.reset();
}

function report_loss() {
  // The name is set only after a successful connection and cleared by disconnect_board before it
  // closes the port, so neither a failed attempt nor a wanted disconnection shows the error.
  if (!get_hardware_state().connected_device_name) return;
  show_connection(undefined);
  dispatch(show_toast({ content: 'hardware/disconnect_error', type: 'error' }));
}

/** A board that has just been connected opens its category. */
function show_connection(port_name: string | undefined) {
  dispatch(action_set_hardware_connect(port_name));
  refresh_toolbox(port_name && get_board_info()?.custom, false);
}
