import { compare_versions } from '#app/utils/versions.ts';
import type { PortInfo } from '../assistant/assistant_socket.ts';
import { fetchFirmwareHexData, fetchFirmwareInfo } from './firmware.ts';
import { type HardwareDevice, reason_of } from './hardware_device.ts';

type ConnectOutcome =
  | 'connect_success'
  | 'no_hardware_assistant'
  | 'device_occupied'
  | 'connect_failed'
  | 'network_error'
  | 'firmware_error'
  | 'no_firmware';

type ConnectOptions = {
  /** The URL of the folder with "config.json" and the firmware files. */
  configURL: string;
  on_install(): void;
};

/** How macOS, Windows and Linux say that another program holds the port. */
const OCCUPIED = /Resource busy|Access denied|Resource temporarily unavailable Cannot lock port/;

/** Connects a board, and flashes it first when its firmware is missing or old and there is a file to flash. */
export async function connect_device(
  device: HardwareDevice,
  port: PortInfo,
  { configURL, on_install }: ConnectOptions,
): Promise<ConnectOutcome> {
  const unless_offline = (outcome: ConnectOutcome) => (device.sps.connected ? outcome : 'no_hardware_assistant');
  try {
    await device.connect(port.comName);
  } catch (error) {
    const reason = reason_of(error);
    if (reason !== 'firmware') return unless_offline(OCCUPIED.test(reason) ? 'device_occupied' : 'connect_failed');
  }
  const has_answered = device.firmwareReady;
  const info = await fetchFirmwareInfo(configURL, device.hardwareType);
  const is_old = compare_versions(device.firmwareVersion ?? '', info?.version ?? '') === -1;
  const hex = info && (is_old || !has_answered) ? await fetchFirmwareHexData(configURL, info) : undefined;
  if (!hex) {
    // A board with other firmware, such as StandardFirmata, is used as it is.
    if (device.firmwareReady) return 'connect_success';
    if (has_answered) return unless_offline('connect_failed');
    // Without a hash there is no firmware to be had, however good the network.
    return unless_offline(info && !info.hash ? 'no_firmware' : 'network_error');
  }
  on_install();
  try {
    await device.installFirmware(port, hex);
    return 'connect_success';
  } catch (error) {
    console.warn('flash error: ', error);
    return unless_offline('firmware_error');
  }
}
