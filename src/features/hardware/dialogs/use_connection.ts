/*
 * Carries the connect dialog from scanning to a connected board as one state machine. While the
 * state is waiting, a tip or a selection, scan results drive it; `connect` then takes over until
 * an outcome is reached. `retry` goes back to waiting, which starts the scan again.
 */
import { useEffect, useState } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import type { PortInfo } from '../assistant/assistant_socket.ts';
import { type ScanResult, start_scanning_serialport } from '../assistant/port_scan.ts';
import { MicrobitSerialPort } from '../microbit/microbit_serial_port.ts';
import { connect_board, get_current_hardware } from '../project_board.ts';

/** A state's kind decides the dialog's layout, and whether it may be closed. */
export const dialog_status = {
  waiting: 'processing',
  no_hardware_assistant: 'tips',
  update_assistant_version: 'tips',
  no_device: 'tips',
  select_device: 'select',
  is_connecting: 'processing',
  install_firmware: 'processing',
  microbit_checking: 'processing',
  connect_success: 'success',
  device_occupied: 'error',
  firmware_error: 'error',
  no_firmware: 'error',
  network_error: 'error',
  connect_failed: 'error',
} as const;

export type DialogState = keyof typeof dialog_status;

const COMPASS_LIMIT = 2000;

function state_after(result: ScanResult): DialogState {
  // Both string results must be ruled out before the length is read, as a string has a length
  // above zero too.
  if (result === 'agent_not_found') return 'no_hardware_assistant';
  if (result === 'force_upgrade') return 'update_assistant_version';
  return result.length > 0 ? 'select_device' : 'no_device';
}

/** Scans for ports while the user chooses, and connects the project's board. */
export function useConnection() {
  const [state, set_state] = useState<DialogState>('waiting');
  const [ports, set_ports] = useState<PortInfo[]>([]);
  /** A micro:bit whose compass has to be calibrated. */
  const [uncalibrated, set_uncalibrated] = useState<MicrobitSerialPort>();
  // Stays true while results move the state between waiting, tips and selection, so the effect
  // below does not restart the scan on each result.
  const is_scanning = state === 'waiting' || ['tips', 'select'].includes(dialog_status[state]);

  useEffect(() => {
    if (!is_scanning) return;
    // The returned function is the effect's cleanup: it ends the scan when connecting begins or
    // the dialog goes away.
    return start_scanning_serialport(get_client_config().hardware_assistant, (result) => {
      set_state(state_after(result));
      // A result that is not a list empties the ports, so none from an earlier scan stays on
      // offer.
      set_ports(Array.isArray(result) ? result : []);
    });
  }, [is_scanning]);

  async function connect(port: PortInfo) {
    set_state('is_connecting');
    const outcome = await connect_board(port, () => set_state('install_firmware'));
    const device = get_current_hardware();
    // A failure is final for any board, and so is a success for a board other than a micro:bit.
    // Only a connected micro:bit goes on to the compass check.
    if (outcome !== 'connect_success' || !(device instanceof MicrobitSerialPort)) return set_state(outcome);
    set_state('microbit_checking');
    // When the test fails, the state is left at "microbit_checking" on purpose: "connect_success"
    // would start the dialog's closing timer during calibration.
    await device.testCompass(COMPASS_LIMIT).then(
      () => set_state(outcome),
      () => set_uncalibrated(device),
    );
  }

  return { state, ports, uncalibrated, connect, retry: () => set_state('waiting') };
}
