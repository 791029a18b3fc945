import { EventEmitter } from 'eventemitter3';
import { sleep } from '#app/utils/sleep.ts';
import { ask, type PortInfo, type SerialPortSocket, TIMEOUT, when_online } from '../assistant/assistant_socket.ts';
import { type PortListeners, SerialPort } from '../assistant/serial_port.ts';

type DeviceEvents = {
  disconnected: [];
  button_p: [button: string];
  button_r: [button: string];
  gesture: [gesture: string];
  /** A line that a script on the board has printed. */
  data: [line: string];
};

export const reason_of = (error: unknown) => (error instanceof Error ? error.message : '');

const VERSION_TRIES = 5;
const VERSION_PAUSE = 500;

/** A board that has just been opened may still be booting, so it is asked several times. */
export async function ask_patiently<T>(query: () => Promise<T>, tries = VERSION_TRIES): Promise<T> {
  try {
    return await query();
  } catch (error) {
    if (tries === 1 || reason_of(error) !== 'timeout') throw error;
    await sleep(VERSION_PAUSE);
    return ask_patiently(query, tries - 1);
  }
}

/**
 * What all board drivers share. They fail with one word: "offline" (no assistant), "firmware" (no board that answers
 * as it should), "timeout", "disconnected" (while waiting) or "dropped" (before its turn).
 */
export abstract class HardwareDevice extends EventEmitter<DeviceEvents> {
  /** Its key in the firmware configuration. */
  abstract readonly hardwareType: string;
  protected abstract readonly baudRate: number;
  readonly sps: SerialPortSocket;
  firmwareReady = false;
  firmwareVersion: string | undefined;
  protected board: SerialPort | undefined;

  constructor(sps: SerialPortSocket) {
    super();
    this.sps = sps;
  }

  protected abstract readonly reader: Omit<PortListeners, 'close'>;
  /** Waits for the board's firmware and gives its version. */
  protected abstract checkingFirmware(): Promise<string | undefined>;
  /** Ends all that waits for the board, and forgets what was known of it. */
  protected abstract forget(): void;
  /** The board family and the record that "firmware-flash" takes. */
  protected abstract flash_request(port: PortInfo, hex: string): [family: string, options: object];
  /** Switches off what a run has switched on. */
  abstract reset(): void;

  async connect(port_name: string) {
    await this.disconnect();
    await when_online(this.sps);
    const board = new SerialPort(this.sps, port_name, { ...this.reader, close: () => this.onDisconnect() });
    this.board = board;
    await board.open(this.baudRate);
    try {
      this.firmwareVersion = await this.checkingFirmware();
      this.firmwareReady = board.isOpen;
    } catch (error) {
      if (!board.isOpen) throw new Error('disconnected', { cause: error });
      await board.close();
      throw new Error('firmware', { cause: error });
    }
  }

  async disconnect() {
    await this.board?.close();
  }

  async installFirmware(port: PortInfo, hex: string) {
    await this.disconnect();
    await ask(this.sps, ['firmware-flash', ...this.flash_request(port, hex)], TIMEOUT, (resolve, reject) => ({
      'firmware-done': (error) => (error ? reject(error) : resolve()),
    }));
    await this.connect(port.comName);
  }

  protected checkconnectionState() {
    if (!this.sps.connected) throw new Error('offline');
    if (!this.firmwareReady) throw new Error('firmware');
  }

  /** The open port; a request that found none would wait in vain. */
  protected get port() {
    if (!this.board?.isOpen) throw new Error('disconnected');
    return this.board;
  }

  private onDisconnect() {
    this.firmwareReady = false;
    this.forget();
    this.emit('disconnected');
  }
}
