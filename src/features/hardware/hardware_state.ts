import { create_action, create_reducer } from '#app/store/actions.ts';

export type DeviceTypeId = 'hardware_arduino_uno' | 'hardware_arduino_nano' | 'hardware_weeemake' | 'hardware_microbit';

type HardwareState = {
  /** A project has one board at most. */
  device_type_id?: DeviceTypeId;
  /** The board's serial port, while it is connected. */
  connected_device_name?: string;
};

export const action_add_hardware_toolbox = create_action<DeviceTypeId>('tavlon/hardware/add_hardware_toolbox');
export const action_remove_hardware_toolbox = create_action('tavlon/hardware/remove_hardware_toolbox');
/** The port's name, or nothing when the board is no longer connected. */
export const action_set_hardware_connect = create_action<string | undefined>('tavlon/hardware/set_hardware_connect');

export const hardware_state = create_reducer<HardwareState>({}, (on) => {
  on(action_add_hardware_toolbox, (_, device_type_id) => ({ device_type_id }));
  on(action_remove_hardware_toolbox, () => ({}));
  on(action_set_hardware_connect, (state, connected_device_name) => ({ ...state, connected_device_name }));
});
