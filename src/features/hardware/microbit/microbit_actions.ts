/** How the board's buttons and gestures start scripts. */
import type { FunctionTable } from '#runtime/functions/function_parts.ts';
import { ResponderType, type Vorn } from '#vorn';
import type { HardwareDevice } from '../devices/hardware_device.ts';

const { State, Action } = ResponderType;

/**
 * By action id: its hat, and the hat's fields that filter it. A hat of a state starts again for as long as that lasts;
 * the board says when a button is released and a tilt is over, but a shake is over at once.
 */
const hats = {
  microbit_button: { hat: 'microbit_when_press_key', type: State, value: 'action', sub_type: 'key' },
  microbit_incline: { hat: 'microbit_when_incline', type: State, value: 'incline', sub_type: 'none' },
  microbit_gesture: { hat: 'microbit_when_be_operated', type: Action, value: 'operation', sub_type: 'none' },
};

const state_of = (vorn: Vorn, action_id: string, sub_type?: string) =>
  vorn.get_runtime_data().get_action_state_value({ action_id, action_namespace: '', ...(sub_type && { sub_type }) });

/** Registers the hats, and gives the blocks that ask for the same states. */
export function register_microbit_actions(vorn: Vorn): FunctionTable {
  const registry = vorn.get_registry();
  const statefulness = { default_value: '', automatic_transitions: { up: '' }, use_sub_type: true };
  for (const [id, { hat, type, ...filter_arg_names }] of Object.entries(hats)) {
    const to_action = { namespace: '', id } as const;
    registry.register_action_type({ ...to_action, statefulness });
    const respond = { to_action, type, async: false, entity_specific: false, filter_arg_names };
    registry.register({ namespace: '', id: hat, respond });
  }
  return {
    microbit_is_press_key: ({ key, action }) => state_of(vorn, 'microbit_button', String(key)) === action,
    microbit_is_incline: ({ incline }) => state_of(vorn, 'microbit_incline') === incline,
  };
}

export function send_microbit_actions(vorn: Vorn, device: HardwareDevice) {
  const send = (id: string, value: string, sub_type?: string) =>
    vorn.get_runtime_manager().send_action({ namespace: '', id, value, ...(sub_type && { sub_type }) });
  device.on('button_p', (button) => send('microbit_button', 'down', button));
  device.on('button_r', (button) => send('microbit_button', 'up', button));
  device.on('gesture', (gesture) => {
    send('microbit_incline', gesture);
    send('microbit_gesture', gesture);
  });
  // A board that is gone cannot say that its buttons come up, and a sprite would run on for ever.
  device.on('disconnected', () => {
    for (const button of ['A', 'B'])
      if (state_of(vorn, 'microbit_button', button)) send('microbit_button', 'up', button);
    send('microbit_incline', '');
  });
}
