/** What the block functions of all boards share: the checks, and the errors that the user reads. */
import type { FunctionTable } from '#runtime/functions/function_parts.ts';
import { get_vorn } from '#runtime/vorn_instance.ts';
import type { BlockArguments } from '#vorn';
import { type HardwareDevice, reason_of } from './devices/hardware_device.ts';

export type GetDevice = () => HardwareDevice | undefined;

/** By block type. */
export type BoardFunctions<Device> = Record<string, (device: Device, args: BlockArguments) => unknown>;

type Family<Device> = {
  driver: abstract new (...args: never[]) => Device;
  /** As the lab calls it. */
  name: string;
  board_name(device: Device): string;
};

const PIN_FIELDS = ['pin', 'pin_pairs', 'pin_TRI', 'pin_ECH', 'pin_red', 'pin_green', 'pin_blue'];

/** A reply that never comes ends the block with NaN, and the program goes on. */
const NO_REPLY = ['timeout', 'disconnected', 'dropped'];

const hardware_error = (id: string, hardware?: string) =>
  get_vorn().create_domain_function_error({ namespace: '', id, ...(hardware && { hardware }) });

function answer_failure(error: unknown, board_name: string) {
  const reason = reason_of(error);
  if (NO_REPLY.includes(reason)) return Number.NaN;
  if (reason === 'firmware') throw hardware_error('hardware_not_connected', board_name);
  throw hardware_error(reason === 'offline' ? 'hardware_assistant_offline' : 'unknown_error_hardware');
}

/** Each function runs only with its pins set and a board of the family in the project. */
export function board_functions<Device>(
  get_device: GetDevice,
  { driver, name, board_name }: Family<Device>,
  functions: BoardFunctions<Device>,
): FunctionTable {
  const checked = (run: BoardFunctions<Device>[string]) => (args: BlockArguments) => {
    if (PIN_FIELDS.some((field) => args[field] === 'none')) throw hardware_error('no_set_pin');
    const device = get_device();
    if (!(device instanceof driver)) throw hardware_error('hardware_type_error', name);
    try {
      const result = run(device, args);
      return result instanceof Promise ? result.catch((error) => answer_failure(error, board_name(device))) : result;
    } catch (error) {
      return answer_failure(error, board_name(device));
    }
  };
  return Object.fromEntries(Object.entries(functions).map(([type, run]) => [type, checked(run)]));
}
